using System.Numerics;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>Pins a child to a point of an image's sprite and scales it with the sprite, however large that is drawn.</summary>
public sealed class ImageFitAnchor : Component, IRectChanged
{
    [Authored] Rect? m_target;

    /// <summary>As shares of the sprite, from its lower left corner.</summary>
    [Authored] Vector2 m_normalizedPoint = new(0.5f);

    /// <summary>The drawn height at which the target has <see cref="m_scaleAtSourceSize"/>.</summary>
    [Authored] float m_sourceSpriteHeight = 1;

    [Authored] float m_scaleAtSourceSize = 1;

    /// <summary>Defaults to the image on the same object.</summary>
    [Authored] Image? m_image;

    public override void OnEnable() => Apply();

    public void OnRectChanged() => Apply();

    public void Apply()
    {
        if (m_image == null) m_image = Get<Image>();
        if (m_target == null || !IsActiveAndEnabled || m_image == null || m_image.Sprite == null) return;
        var area = m_image.Rect.Area;
        var drawn = m_image.KeepsAspect ? Fit(m_image.Sprite.DesignSize, area, m_image.Rect.Pivot) : area;
        m_target.AnchorMin = m_target.AnchorMax = new Vector2(0.5f);
        m_target.AnchoredPosition = drawn.At(m_normalizedPoint) - area.Center;
        m_target.Owner.LocalScale = new Vector3(drawn.Height / MathF.Max(1, m_sourceSpriteHeight) * m_scaleAtSourceSize);
    }

    static Area Fit(Vector2 sprite, Area area, Vector2 pivot)
    {
        if (sprite.X <= 0 || sprite.Y <= 0 || area.Width <= 0 || area.Height <= 0) return area;
        var size = sprite * MathF.Min(area.Width / sprite.X, area.Height / sprite.Y);
        return new Area(area.Min + (area.Size - size) * pivot, size);
    }
}
