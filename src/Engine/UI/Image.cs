using System.Numerics;
using Engine.Drawing;
using Engine.Objects;
using Engine.UI.Layout;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>
/// Shows a sprite, or a plain area without one. A sprite with a border keeps it while the middle stretches. Rims and
/// shadows of a sprite may reach beyond the object's rectangle.
/// </summary>
public sealed partial class Image : Graphic, ILayoutSizes
{
    Sprite? m_sprite;
    bool m_isTiled;
    bool m_keepsAspect;
    float m_borderScale = 1;
    FillDirection m_fill;
    float m_fillAmount = 1;

    [Authored]
    public Sprite? Sprite
    {
        get => m_sprite;
        set
        {
            if (ReferenceEquals(m_sprite, value)) return;
            Change(ref m_sprite, value);
            Layouts.SetDirty(Owner);
        }
    }

    /// <summary>Repeats the sprite, or what lies within its border, instead of stretching it.</summary>
    [Authored]
    public bool IsTiled
    {
        get => m_isTiled;
        set => Change(ref m_isTiled, value);
    }

    /// <summary>Fits the sprite into the rectangle without distorting it.</summary>
    [Authored]
    public bool KeepsAspect
    {
        get => m_keepsAspect;
        set => Change(ref m_keepsAspect, value);
    }

    /// <summary>Makes the sprite's border thinner or thicker.</summary>
    [Authored]
    public float BorderScale
    {
        get => m_borderScale;
        set => Change(ref m_borderScale, value);
    }

    [Authored]
    public FillDirection Fill
    {
        get => m_fill;
        set => Change(ref m_fill, value);
    }

    /// <summary>How much shows, from 0 to 1, if <see cref="Fill"/> says so.</summary>
    [Authored]
    public float FillAmount
    {
        get => m_fillAmount;
        set => Change(ref m_fillAmount, Math.Clamp(value, 0, 1));
    }

    /// <summary>Touches count only where the sprite is at least this opaque; 0 takes the whole rectangle.</summary>
    [Authored] public float HitOpacity { get; set; }

    /// <summary>The size at which the sprite is shown as it was drawn.</summary>
    public Vector2 NativeSize
    {
        get
        {
            if (m_sprite == null) return Rect.Size;
            var outset = m_sprite.DesignOutset;
            return m_sprite.DesignSize - new Vector2(outset.X + outset.Z, outset.Y + outset.W);
        }
    }

    public void SetNativeSize() => Rect.Size = NativeSize;

    LayoutSizes ILayoutSizes.GetSizes(Axis axis)
    {
        if (m_sprite == null) return default;
        var size = m_sprite.Border == default ? NativeSize : Vector2.Zero;
        return new LayoutSizes(0, axis == Axis.Horizontal ? size.X : size.Y);
    }

    protected override bool Covers(Vector2 point)
    {
        if (!base.Covers(point)) return false;
        return HitOpacity <= 0 || m_sprite == null || SpriteOpacity.At(m_sprite, Drawn.ShareOf(point)) >= HitOpacity;
    }

    void Change<T>(ref T field, T value)
    {
        ThrowIfDead();
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        SetDirty();
    }
}
