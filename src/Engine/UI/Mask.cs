using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>
/// Clips the descendants to the shape of the image on the same object, with edges as smooth as the image's own.
/// </summary>
public sealed class Mask : Clip
{
    bool m_showsImage = true;
    Image? m_image;

    /// <summary>Off: the image is only a shape.</summary>
    [Authored]
    public bool ShowsImage
    {
        get => m_showsImage;
        set
        {
            if (Set(ref m_showsImage, value) && Image != null) Image.IsCulled = !value;
        }
    }

    /// <summary>Where the image is at least this opaque, things below show fully. Small values make faint parts count.</summary>
    [Authored] public float FullOpacity { get; set { if (Set(ref field, value)) Repaint(); } } = 1;

    internal override Area Area => Image != null ? Image.Drawn : Rect.Area;

    Image? Image
    {
        get
        {
            if (m_image == null) m_image = Get<Image>();
            return m_image;
        }
    }

    public override void OnEnable()
    {
        base.OnEnable();
        if (Image != null) Image.IsCulled = !m_showsImage;
    }

    public override bool TakesTouch(Vector2 screenPoint) =>
        Rect.TryFromScreen(screenPoint, out var point) && Rect.Area.Contains(point);

    internal override Texture? Describe(ref MaskEntry mask)
    {
        var sprite = Image != null ? Image.Sprite : null;
        if (sprite == null) return null;
        mask.Links.W = Math.Clamp(FullOpacity, 1 / 255f, 1);
        mask.Coordinates = sprite.TextureCoordinates;
        mask.Border = sprite.DesignBorder * Image!.EdgeScale;
        mask.TextureBorder = sprite.Border
            / new Vector4(sprite.Area.Width, sprite.Area.Height, sprite.Area.Width, sprite.Area.Height);
        return sprite.Texture;
    }
}
