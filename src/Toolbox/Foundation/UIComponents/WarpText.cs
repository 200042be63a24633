using System.Numerics;
using Engine.Maths;
using Engine.UI;

namespace Foundation.UIComponents;

/// <summary>Bends the line of the text on its object along a curve.</summary>
public sealed class WarpText : Component
{
    /// <summary>How far apart two places are whose heights give the slope, as a share of the width.</summary>
    const float SlopeReach = 0.0001f;

    Text? m_text;

    /// <summary>The height of the line, from its left end at 0 to its right end at 1.</summary>
    [Authored]
    public Curve VertexCurve { get; set; } = new(new CurveKey(0, 0), new(0.25f, 2), new(0.5f, 0), new(0.75f, 2), new(1, 0));

    [Authored] public float CurveScale { get; set; } = 1;

    /// <summary>The curve spans <see cref="BoundsMinX"/> to <see cref="BoundsMaxX"/>, not the width of the text.</summary>
    [Authored] public bool OverrideBounds { get; set; } = true;

    [Authored] public float BoundsMinX { get; set; } = -1;

    [Authored] public float BoundsMaxX { get; set; } = 1;

    public override void OnEnable()
    {
        m_text = Get<Text>();
        Text.Rebuilt += OnTextRebuilt;
        Apply();
    }

    public override void OnDisable() => Text.Rebuilt -= OnTextRebuilt;

    /// <summary>Bends the text anew after one of the values has changed.</summary>
    public void Apply()
    {
        if (m_text != null) m_text.Rebuild();
    }

    void OnTextRebuilt(Text text)
    {
        if (text != m_text) return;
        var (left, right) = OverrideBounds ? (BoundsMinX, BoundsMaxX) : (text.Bounds.Min.X, text.Bounds.Max.X);
        float width = right - left;
        foreach (ref var character in text.Characters)
        {
            if (!character.IsVisible) continue;
            var foot = new Vector2(character.Area.Center.X, character.Baseline);
            float place = (foot.X - left) / width;
            float height = HeightAt(place);
            var bend = Matrix3x2.CreateTranslation(-foot)
                * Matrix3x2.CreateRotation(MathF.Atan2(HeightAt(place + SlopeReach) - height, width * SlopeReach))
                * Matrix3x2.CreateTranslation(foot + new Vector2(0, height));
            for (int i = 0; i < 4; i++)
                character.Vertices[i] = new Vector3(Vector2.Transform(character.Vertices[i].AsVector2(), bend), 0);
        }

        text.ApplyVertices();
    }

    float HeightAt(float place) => VertexCurve.Evaluate(place) * CurveScale;
}
