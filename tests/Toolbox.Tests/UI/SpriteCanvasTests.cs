/*
 * Checks how sprites shown through a SpriteRendererCanvasView turn into UI graphics: their drawing
 * order, their masking and the size of a copied mask. Each test hands a snippet of scene markup to
 * Show, which writes it to a content file, loads and clones it under Root and runs one frame. The
 * assertions then read the graphics and masks found below the returned view.
 */
using Core.UI;
using Engine.Content;
using Engine.UI;
using Game.Tests.UI;

namespace Toolbox.Tests.UI;

public sealed class SpriteCanvasTests : CanvasTest
{
    [Fact]
    public void Sprites_on_a_canvas_keep_their_order_across_a_mask()
    {
        var view = Show<SpriteRendererCanvasView>("""
            <SpriteRendererCanvasView stage="Stage"/>
            <Object name="Stage">
              <SpriteMask sprite="art/ui/circle"/>
              <Object name="Front"><SpriteRenderer sprite="art/ui/circle" sortingOrder="3" maskInteraction="VisibleOutside"/></Object>
              <Object name="Group">
                <SortingGroup sortingOrder="2"/>
                <Object name="Middle"><SpriteRenderer sprite="art/ui/circle" sortingOrder="9"/></Object>
              </Object>
              <Object name="Back"><SpriteRenderer sprite="art/ui/circle" sortingOrder="1" maskInteraction="VisibleInside"/></Object>
            </Object>
            """);
        var copies = view.Owner.GetAllBelow<SpriteRendererGraphic>();
        // The order is 1, 2, 3: Middle counts with its group's sortingOrder of 2, and its own 9,
        // which would put it last, does not reach outside the group. Both masked sprites sit below
        // a Mask, and InvertMask tells outside from inside.
        Assert.Equal([("Back", true, false), ("Middle", false, false), ("Front", true, true)],
            copies.Select(copy => (copy.Owner.Name, copy.Owner.GetAbove<Mask>() != null, copy.InvertMask)));
        Assert.True(copies[0].Source!.IsHiddenFromCameras);
        // Disabling the view has to give the source renderers back to the cameras.
        view.Enabled = false;
        Assert.False(copies[0].Source!.IsHiddenFromCameras);
    }

    [Fact]
    public void A_copied_mask_covers_what_its_sliced_renderer_does()
    {
        var view = Show<SpriteRendererCanvasView>("""
            <SpriteRendererCanvasView stage="Stage"/>
            <Object name="Stage" scale="100">
              <SpriteRenderer sprite="art/ui/card" drawMode="Sliced" size="6 3" maskInteraction="VisibleInside"/>
              <SpriteMask takesRendererShape="true"/>
            </Object>
            """);
        var image = view.Owner.GetBelow<Mask>()!.Get<Image>()!;
        // The stage scale of 100 turns the 6 by 3 renderer into 600 by 300. The rect alone is
        // smaller or larger than that by the sprite's outset, so left and right (X, Z) or top and
        // bottom (Y, W) are added first.
        var outset = image.Sprite!.DesignOutset * image.BorderScale;
        Assert.Equal(100 / image.Sprite.PixelsPerUnit, image.BorderScale, 0.001f);
        Assert.Equal(600, image.Rect.Size.X + outset.X + outset.Z, 0.01f);
        Assert.Equal(300, image.Rect.Size.Y + outset.Y + outset.W, 0.01f);
    }

    T Show<T>(string content) where T : class
    {
        string folder = Directory.CreateDirectory(PathOf("content")).FullName;
        // The content sits directly inside the Widget object, so its first component lands on the
        // widget itself, where the Get at the end looks for it.
        File.WriteAllText(
            Path.Combine(folder, "Widget.xml"), $"""<Object name="Widget"><Rect stretch="true"/>{content}</Object>""");
        ContentFiles.AddFolder(folder);
        var widget = Assets.Load<SceneObject>("Widget").Clone(Root);
        RunFrames(1);
        return widget.Get<T>()!;
    }
}
