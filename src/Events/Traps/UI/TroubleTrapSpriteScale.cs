using System.Numerics;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.Traps;

/// <summary>Makes avatar slots that were authored as sprites draw properly on a canvas.</summary>
public static class TroubleTrapSpriteScale
{
    const float CanvasUnitsPerWorldUnit = 100;
    const string PhotoName = "Image_Photo", FramePrefix = "Image_Overlay_";

    /// <summary>Scales the outermost sprites to canvas units and dissolves sorting groups. Call it once for a root.</summary>
    public static void Heal(SceneObject root)
    {
        var sprites =
            All<SpriteRenderer>(root).Concat<Component>(All<SpriteMask>(root)).Select(static part => part.Owner).ToHashSet();
        foreach (var sprite in sprites)
        {
            bool isNested = sprites.Any(other => other != sprite && other != root && sprite.IsBelow(other));
            if (!isNested) sprite.LocalScale *= CanvasUnitsPerWorldUnit;
        }

        foreach (var group in All<SortingGroup>(root))
        {
            if (group.Owner.TryGet(out SpriteRenderer? sprite)) sprite.SortingOrder = group.SortingOrder;
            group.Destroy();
        }

        foreach (var mask in All<SpriteMask>(root).Where(static mask => mask.Owner.Name == "Mask_Test")) mask.Enabled = false;
    }

    /// <summary>
    /// Gives the slot's sprites, masks and images a band of orders of their own. A slot without sprites needs none.
    /// </summary>
    public static void MakeSlotAtomic(SceneObject slot, int baseOrder)
    {
        var sprites = All<SpriteRenderer>(slot).OrderBy(static sprite => sprite.SortingOrder).ToList();
        if (sprites.Count == 0) return;
        foreach (var (index, sprite) in sprites.Index()) sprite.SortingOrder = baseOrder + index;
        var own = slot.GetOrAdd<Canvas>();
        foreach (var canvas in All<Canvas>(slot)) canvas.OverrideSorting = canvas == own;
        own.Order = baseOrder + sprites.Count;
        foreach (var mask in All<SpriteMask>(slot).Where(static mask => mask.Enabled))
            (mask.HasRange, mask.BackOrder, mask.FrontOrder) = (true, baseOrder - 1, own.Order - 1);
    }

    /// <summary>Replaces the slot's masked sprites by masked images below its frame.</summary>
    public static void ConvertSlotPhotoToUGUI(SceneObject slot, float photoScale)
    {
        var frame = All<Image>(slot).Find(static image =>
            image.Sprite != null && image.Owner.ActiveSelf && image.Owner.Name.StartsWith(FramePrefix, StringComparison.Ordinal));
        if (frame == null || slot.Get<TroubleTrapSlotPhoto>() != null) return;
        float unitsPerPixel = frame.Rect.Width / frame.Sprite!.Area.Size.X;
        if (!(unitsPerPixel > 0)) return;

        var (masks, sprites) = (All<SpriteMask>(slot), All<SpriteRenderer>(slot));
        var opening = masks.Where(static mask => mask.Enabled && mask.Sprite != null).Select(static mask => mask.Sprite)
            .FirstOrDefault();
        masks.ForEach(static mask => mask.Enabled = false);
        sprites.ForEach(static sprite => sprite.Enabled = false);

        var window = CreateStackImage(slot, "PhotoUI", opening, unitsPerPixel);
        (window.Owner.SiblingIndex, window.Rect.Height, window.Enabled) = (0, window.Rect.Width, true);
        window.Owner.Add<Mask>().ShowsImage = true;
        var converted = slot.Add<TroubleTrapSlotPhoto>();
        converted.Frame = frame;
        converted.Photo = CreateStackImage(window.Owner, "Photo", Last(static name => name == PhotoName), unitsPerPixel);
        converted.Photo.Owner.LocalScale = new Vector3(photoScale);
        CreateStackImage(window.Owner, "Shadow", Last(static name => name.Contains("shadow", StringComparison.OrdinalIgnoreCase)),
            unitsPerPixel);

        Sprite? Last(Func<string, bool> isNamed) =>
            sprites.Where(sprite => isNamed(sprite.Owner.Name)).Select(static sprite => sprite.Sprite).LastOrDefault();
    }

    public static Image CreateStackImage(SceneObject parent, string name, Sprite? sprite, float unitsPerPixel)
    {
        var layer = new SceneObject(name, parent);
        layer.Add<Rect>().Size = sprite != null ? sprite.Area.Size * unitsPerPixel : Vector2.Zero;
        var image = layer.Add<Image>();
        (image.Sprite, image.CatchesTouches, image.Enabled) = (sprite, false, sprite != null);
        return image;
    }

    public static SpriteRenderer? FindPhotoRenderer(SceneObject slot) =>
        slot.Find($"Image_Mask/{PhotoName}") is var usual && usual != null && usual.TryGet(out SpriteRenderer? photo) ? photo
            : All<SpriteRenderer>(slot).Find(static sprite => sprite.Owner.Name == PhotoName);

    static List<T> All<T>(SceneObject root) where T : class => root.GetAllBelow<T>(includeInactive: true);
}
