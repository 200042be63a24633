using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>The visible points of a sprite and their colours, for emitting particles from it.</summary>
sealed class SpriteEmissionPoints
{
    /// <summary>The picture is looked at in as many columns and rows at most.</summary>
    const int MostSteps = 96;

    readonly List<(Vector2 Place, Color Color)> m_places = [];
    readonly Vector2 m_step;

    public SpriteEmissionPoints(Sprite picture, float threshold)
    {
        Threshold = threshold;
        var (area, pixels) = (picture.Area, new SpritePixels(picture));
        if (pixels.IsEmpty) return;
        int columns = (int)Math.Clamp(area.Width, 1, MostSteps), rows = (int)Math.Clamp(area.Height, 1, MostSteps);
        m_step = new Vector2(1f / columns, 1f / rows);
        for (int i = 0; i < columns * rows; i++)
        {
            var place = (new Vector2(i % columns, i / columns) + new Vector2(0.5f)) * m_step;
            var color = pixels.At(place);
            if (color.A > threshold) m_places.Add((place - new Vector2(0.5f), color));
        }
    }

    public float Threshold { get; }

    /// <summary>Any of the places; a picture without any is taken for a full rectangle.</summary>
    public ParticleStart Pick(Rng random, Vector3 size)
    {
        var (place, color) = m_places.Count > 0 ? m_places[random.Below(m_places.Count)] : (default, Color.White);
        var within = new Vector2(random.Value - 0.5f, random.Value - 0.5f) * (m_places.Count > 0 ? m_step : Vector2.One);
        place += within;
        return new ParticleStart(new Vector3(place, 0) * size, Vector3.UnitY, place + new Vector2(0.5f)) { Color = color };
    }
}
