using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.Traps;

/// <summary>The photo and frame of a slot that <see cref="TroubleTrapSpriteScale"/> has converted.</summary>
public sealed class TroubleTrapSlotPhoto : Component
{
    [Authored] public Image? Photo { get; set; }

    [Authored] public Image? Frame { get; set; }

    public void SetSprite(Sprite? sprite)
    {
        if (Photo != null) (Photo.Sprite, Photo.Enabled) = (sprite, sprite != null);
    }

    public void SetFrame(Sprite? sprite)
    {
        if (Frame != null && sprite != null) Frame.Sprite = sprite;
    }
}
