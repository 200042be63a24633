using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>The places where a sprite can be seen, and their colours.</summary>
sealed class PicturePlaces
{
    /// <summary>The picture is looked at in as many columns and rows at most.</summary>
    const int MostSteps = 96;

    readonly List<(Vector2 Place, Color Color)> m_places = [];
    readonly Vector2 m_step;

    public PicturePlaces(Sprite picture, float threshold)
    {
        (Picture, Threshold) = (picture, threshold);
        var (area, texture) = (picture.Area, picture.Texture);
        if (texture.ReadPixels() is not { } pixels) return;
        int columns = (int)Math.Clamp(area.Width, 1, MostSteps), rows = (int)Math.Clamp(area.Height, 1, MostSteps);
        m_step = new Vector2(1f / columns, 1f / rows);
        for (int i = 0; i < columns * rows; i++)
        {
            var place = (new Vector2(i % columns, i / columns) + new Vector2(0.5f)) * m_step;
            int x = (int)(area.X + place.X * area.Width), y = (int)(area.Y + place.Y * area.Height);
            var pixel = Color.FromRgba32(BitConverter.ToUInt32(pixels, (y * texture.Width + x) * 4));
            if (pixel.A > threshold)
            {
                var color = new Color(pixel.R / pixel.A, pixel.G / pixel.A, pixel.B / pixel.A, pixel.A);
                m_places.Add((place - new Vector2(0.5f), color));
            }
        }
    }

    public Sprite Picture { get; }

    public float Threshold { get; }

    /// <summary>Any of the places; a picture without any is taken for a full rectangle.</summary>
    public ParticleStart Pick(Rng random, Vector3 size)
    {
        var (place, color) = m_places.Count > 0 ? m_places[random.Below(m_places.Count)] : (default, Color.White);
        var within = new Vector2(random.Value - 0.5f, random.Value - 0.5f) * (m_places.Count > 0 ? m_step : Vector2.One);
        return new ParticleStart(new Vector3(place + within, 0) * size, Vector3.UnitY, color);
    }
}
