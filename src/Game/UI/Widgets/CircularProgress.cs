using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Painting;

namespace Core.UI;

/// <summary>A ring, filled as far as its progress. Angles run counter-clockwise from the right.</summary>
public sealed class CircularProgress : Graphic
{
    const float ProgressEpsilon = 0.0001f;

    [Authored] Sprite? m_sprite;
    [Authored] float m_edgesPerDegree = 0.2f;

    /// <summary>As a share of the radius.</summary>
    [Authored] float m_thickness = 0.2f;

    /// <summary>Units that are added to the thickness.</summary>
    [Authored] float m_thicknessConstant;

    [Authored] float m_angleStart = 270;
    [Authored] float m_angleEnd = -90;
    [Authored] float m_progress = 0.6f;
    [Authored] CircularProgressUVMode m_uvMode;

    public float Progress
    {
        get => m_progress;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (MathF.Abs(value - m_progress) >= ProgressEpsilon && Set(ref m_progress, value)) SetDirty();
        }
    }

    public float AngleStart { get => m_angleStart; set { if (Set(ref m_angleStart, value)) SetDirty(); } }

    public float AngleEnd { get => m_angleEnd; set { if (Set(ref m_angleEnd, value)) SetDirty(); } }

    public float Thickness { get => m_thickness; set { if (Set(ref m_thickness, MathF.Max(0, value))) SetDirty(); } }

    public Sprite? Sprite { get => m_sprite; set { if (Set(ref m_sprite, value)) SetDirty(); } }

    protected override void Draw(QuadList quads)
    {
        float radius = MathF.Min(Rect.Width, Rect.Height) / 2;
        bool hasThickness = m_thickness > ProgressEpsilon || m_thicknessConstant > ProgressEpsilon;
        if (m_progress <= ProgressEpsilon || !hasThickness || radius <= 0 || m_edgesPerDegree <= 0) return;

        float inner = MathF.Max(0, radius * (1 - m_thickness) - m_thicknessConstant) / radius;
        float sweep = (m_angleEnd - m_angleStart) * m_progress;
        float steps = m_edgesPerDegree * MathF.Abs(sweep);
        for (int i = 0; i < steps; i++)
        {
            float from = i / steps, to = MathF.Min(1, (i + 1) / steps);
            var corners = quads.Add(m_sprite != null ? m_sprite.Texture : null, QuadEdges.Top | QuadEdges.Bottom);
            Place(ref corners[0], from, isOuter: false);
            Place(ref corners[1], from, isOuter: true);
            Place(ref corners[2], to, isOuter: true);
            Place(ref corners[3], to, isOuter: false);
        }

        void Place(ref CanvasVertex corner, float along, bool isOuter)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(m_angleStart + sweep * along));
            var point = new Vector2(cos, sin) * (isOuter ? 1 : inner);
            var share = m_uvMode == CircularProgressUVMode.Polar ? new Vector2(along, isOuter ? 1 : 0) : (point + Vector2.One) / 2;
            var window = m_sprite != null ? m_sprite.TextureCoordinates : new Vector4(0, 0, 1, 1);
            corner.Position = new Vector3(Rect.Area.Center + point * radius, 0);
            corner.Texture = Vector2.Lerp(new Vector2(window.X, window.Y), new Vector2(window.Z, window.W), share);
            corner.Color = Color.ToRgba32();
        }
    }
}

/// <summary>How a sprite lies on a <see cref="CircularProgress"/>.</summary>
public enum CircularProgressUVMode
{
    /// <summary>Over the ring's square.</summary>
    Cartesian,

    /// <summary>The picture's width runs along the arc, its height across the ring.</summary>
    Polar,
}
