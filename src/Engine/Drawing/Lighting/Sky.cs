using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>The scene's background and its ambient light.</summary>
public sealed class Sky : Component
{
    SkyPainting? m_painting;

    [Authored] public Color Top { get; set; } = new(0.08f, 0.45f, 0.93f);

    [Authored] public Color Middle { get; set; } = new(0.27f, 0.7f, 1f);

    [Authored] public Color Horizon { get; set; } = new(0.8f, 0.95f, 1f);

    /// <summary>From 0 for a clear sky to 1.</summary>
    [Authored] public float Clouds { get; set; } = 0.5f;

    [Authored] public Color CloudColor { get; set; } = Color.White;

    [Authored] public Color CloudShade { get; set; } = new(0.72f, 0.87f, 0.98f);

    /// <summary>
    /// How much of the sky the painting covers, in degrees: to both sides of the z axis together, and up from the horizon.
    /// A little more than the camera sees is best.
    /// </summary>
    [Authored] public Vector2 Span { get; set; } = new(90, 35);

    /// <summary>Where the sun is painted: degrees to the right of the z axis, and up.</summary>
    [Authored] public Vector2 SunPlace { get; set; } = new(-10, 16);

    /// <summary>How strongly rays spread from it.</summary>
    [Authored] public float Rays { get; set; } = 0.5f;

    /// <summary>Soft light from above, and from the ground.</summary>
    [Authored] public Color SkyLight { get; set; } = new(0.73f, 0.83f, 0.96f);

    [Authored] public Color GroundLight { get; set; } = new(0.8f, 0.73f, 0.62f);

    /// <summary>The intensity of the sky light and the ground light.</summary>
    [Authored] public float LightIntensity { get; set; } = 0.7f;

    /// <summary>What far things fade into.</summary>
    [Authored] public Color Haze { get; set; } = new(0.68f, 0.88f, 0.98f);

    /// <summary>Where the haze begins, in units from the camera. Grows with the object's scale.</summary>
    [Authored] public float HazeStart { get; set; } = 40;

    /// <summary>Units beyond that until two thirds are lost.</summary>
    [Authored] public float HazeDepth { get; set; } = 150;

    /// <summary>Lies at the height of the ground or the water. Dust and smoke then lie on it, instead of being cut off there.</summary>
    [Authored] public SceneObject? Floor { get; set; }

    public static Sky? Current { get; private set; }

    public override void OnEnable() => Current = this;

    public override void OnDisable()
    {
        if (ReferenceEquals(Current, this)) Current = null;
    }

    public override void OnDestroy() => Repaint();

    /// <summary>Shows changes of the colours and clouds.</summary>
    public void Repaint()
    {
        m_painting?.Dispose();
        m_painting = null;
    }

    internal SkyPainting Painting(GraphicsDevice device) => m_painting ??= new SkyPainting(device, this);

    internal void Fill(ref SceneBlock block)
    {
        block.SkyLight = new Vector4(SkyLight.ToLinear() * LightIntensity, Angles.ToDegrees / Span.X);
        block.GroundLight =
            new Vector4(GroundLight.ToLinear() * LightIntensity, Angles.ToDegrees / (Span.Y * SkyPainting.Headroom));
        float scale = Owner.LossyScale.X;
        block.Haze = new Vector4(Haze.ToLinear(), HazeStart * scale);
        if (Floor != null) block.Floor.X = Floor.Position.Y;
        block.View.X = 1 / MathF.Max(HazeDepth * scale, 0.01f);
    }
}
