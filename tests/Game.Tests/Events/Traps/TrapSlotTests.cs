using System.Numerics;
using Core.LiveOps.Traps;
using Engine.Content;
using Engine.Drawing;
using Engine.UI;

namespace Game.Tests.Events;

public sealed class TrapSlotTests : GameTest
{
    [Fact]
    public void A_slot_of_sprites_is_scaled_once_and_becomes_masked_images_below_its_frame()
    {
        var (circle, parrot) = (Assets.Load<Sprite>("art/ui/circle"), Assets.Load<Sprite>("art/avatars/parrot"));
        var slot = new SceneObject("Slot");
        var mask = new SceneObject("Image_Mask", slot).Add<SpriteMask>();
        var photo = new SceneObject("Image_Photo", mask.Owner).Add<SpriteRenderer>();
        var overlay = new SceneObject("Image_Overlay_Gold", slot);
        overlay.Add<Rect>().Size = circle.Area.Size * 2;
        (mask.Sprite, photo.Sprite, overlay.Add<Image>().Sprite) = (circle, parrot, circle);

        TroubleTrapSpriteScale.Heal(slot);
        TroubleTrapSpriteScale.ConvertSlotPhotoToUGUI(slot, 1);
        TroubleTrapSpriteScale.ConvertSlotPhotoToUGUI(slot, 1);

        var image = slot.Get<TroubleTrapSlotPhoto>()!.Photo!;
        Assert.Equal((new Vector3(100), false, 3), (photo.Owner.LossyScale, photo.Enabled, slot.ChildCount));
        Assert.Equal((parrot, parrot.Area.Size * 2), (image.Sprite, image.Rect.Size));
        Assert.Same(slot.Child(0), image.Owner.GetAbove<Mask>()!.Owner);
    }
}
