using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Layout;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>
/// Shows a sprite, or a plain area without one. A sprite with a border keeps it while the middle stretches. Rims and
/// shadows of a sprite may reach beyond the object's rectangle.
/// </summary>
public sealed class Image : Graphic, ILayoutSizes, IPictured
{
    static readonly Slices s_columns = new();
    static readonly Slices s_rows = new();

    Sprite? m_sprite;

    [Authored]
    public Sprite? Sprite
    {
        get => m_sprite;
        set
        {
            if (!Set(ref m_sprite, value)) return;
            SetDirty();
            Layouts.SetDirty(Owner);
        }
    }

    /// <summary>Repeats the sprite, or what lies within its border, instead of stretching it.</summary>
    [Authored] public bool IsTiled { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>Fits the sprite into the rectangle without distorting it.</summary>
    [Authored] public bool KeepsAspect { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>Makes the sprite's border thinner or thicker.</summary>
    [Authored] public float BorderScale { get; set { if (Set(ref field, value)) SetDirty(); } } = 1;

    [Authored] public FillDirection Fill { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>How much shows, from 0 to 1, if <see cref="Fill"/> says so.</summary>
    [Authored] public float FillAmount { get; set { if (Set(ref field, Math.Clamp(value, 0, 1))) SetDirty(); } } = 1;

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

    Texture? IPictured.Picture => m_sprite != null ? m_sprite.Texture : null;

    /// <summary>The scale of the sprite's border. Borders that find no room shrink together, so round ends stay round.</summary>
    internal float EdgeScale
    {
        get
        {
            if (!HasBorder) return BorderScale;
            var (border, outset, room) = (m_sprite!.DesignBorder, m_sprite.DesignOutset, Fitted.Size);
            var needed = Vector2.Max(
                new Vector2(border.X + border.Z - outset.X - outset.Z, border.Y + border.W - outset.Y - outset.W), Vector2.One);
            return MathF.Min(BorderScale, MathF.Min(room.X / needed.X, room.Y / needed.Y));
        }
    }

    /// <summary>Everything that the sprite covers, its rim and shadow included.</summary>
    internal Area Drawn
    {
        get
        {
            var area = Fitted;
            if (m_sprite == null) return area;
            var outset = m_sprite.DesignOutset;
            var (low, high) = (new Vector2(outset.X, outset.Y), new Vector2(outset.Z, outset.W));
            var scale = HasBorder || IsTiled ? new Vector2(EdgeScale) : area.Size / NativeSize;
            return Area.Between(area.Min - low * scale, area.Max + high * scale);
        }
    }

    bool HasBorder => m_sprite != null && m_sprite.Border != default;

    /// <summary>The rectangle that the sprite is laid out in, without its rim and shadow.</summary>
    Area Fitted
    {
        get
        {
            var area = Rect.Area;
            if (!KeepsAspect || m_sprite == null) return area;
            var native = NativeSize;
            var size = native * MathF.Min(area.Width / native.X, area.Height / native.Y);
            return new Area(area.Center - size / 2, size);
        }
    }

    public void SetNativeSize() => Rect.Size = NativeSize;

    LayoutSizes ILayoutSizes.GetSizes(Axis axis)
    {
        if (m_sprite == null) return default;
        var size = m_sprite.Border == default ? NativeSize : Vector2.Zero;
        return new LayoutSizes(0, axis == Axis.Horizontal ? size.X : size.Y);
    }

    protected override void Draw(QuadList quads)
    {
        var drawn = Drawn;
        uint color = Color.ToRgba32();
        if (Fill is FillDirection.Clockwise or FillDirection.CounterClockwise && FillAmount < 1)
        {
            RadialFill.Add(quads, m_sprite, drawn, FillAmount, Fill == FillDirection.Clockwise, color);
            return;
        }

        var (visible, cut) = FindVisible(drawn);
        if (visible.Width <= 0 || visible.Height <= 0) return;
        if (m_sprite == null)
        {
            quads.Add(null, visible, default, color, QuadEdges.All);
            return;
        }

        if (HasBorder || IsTiled)
        {
            DrawSlices(quads, m_sprite, drawn, visible, color);
            return;
        }

        var (low, high, coordinates) = (drawn.ShareOf(visible.Min), drawn.ShareOf(visible.Max), m_sprite.TextureCoordinates);
        var start = new Vector2(coordinates.X, coordinates.Y);
        var size = new Vector2(coordinates.Z - coordinates.X, coordinates.W - coordinates.Y);
        var (from, to) = (start + size * low, start + size * high);
        quads.Add(m_sprite.Texture, visible, new Vector4(from, to.X, to.Y), color, cut);
    }

    /// <summary>A border keeps its width, and tiles repeat.</summary>
    void DrawSlices(QuadList quads, Sprite sprite, Area drawn, Area visible, uint color)
    {
        var (texture, coordinates, share, scale) = (sprite.Texture, sprite.TextureCoordinates, sprite.Border, EdgeScale);
        var (border, design) = (sprite.DesignBorder * scale, sprite.DesignSize * scale);
        s_columns.Cut(
            drawn.X, drawn.Max.X, border.X, border.Z, coordinates.X, coordinates.Z,
            share.X / texture.Width, share.Z / texture.Width, IsTiled ? design.X : 0);
        s_rows.Cut(
            drawn.Y, drawn.Max.Y, border.Y, border.W, coordinates.Y, coordinates.W,
            share.Y / texture.Height, share.W / texture.Height, IsTiled ? design.Y : 0);
        s_columns.Limit(visible.X, visible.Max.X);
        s_rows.Limit(visible.Y, visible.Max.Y);
        foreach (var row in s_rows.All)
        {
            foreach (var column in s_columns.All)
            {
                quads.Add(texture, Area.Between(new Vector2(column.From, row.From), new Vector2(column.To, row.To)),
                    new Vector4(column.TextureFrom, row.TextureFrom, column.TextureTo, row.TextureTo), color);
            }
        }
    }

    /// <summary>What a partly filled image shows, and the side where it is cut.</summary>
    (Area Visible, QuadEdges Cut) FindVisible(Area drawn)
    {
        if (Fill == FillDirection.None || FillAmount >= 1) return (drawn, QuadEdges.None);
        if (FillAmount <= 0) return (default, QuadEdges.None);
        var fitted = Fitted;
        var end = fitted.At(Fill is FillDirection.RightToLeft or FillDirection.TopToBottom
            ? new Vector2(1 - FillAmount)
            : new Vector2(FillAmount));
        var (min, max) = (drawn.Min, drawn.Max);
        return Fill switch
        {
            FillDirection.LeftToRight => (Area.Between(min, max with { X = end.X }), QuadEdges.Right),
            FillDirection.RightToLeft => (Area.Between(min with { X = end.X }, max), QuadEdges.Left),
            FillDirection.BottomToTop => (Area.Between(min, max with { Y = end.Y }), QuadEdges.Top),
            _ => (Area.Between(min with { Y = end.Y }, max), QuadEdges.Bottom),
        };
    }
}
