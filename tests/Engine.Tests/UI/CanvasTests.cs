/*
 * Checks how a canvas gets its size and place, and which graphics a touch at a screen point hits.
 * The tests build small trees with AddPatch, which makes squares of 200 units, and question them
 * through FindTouched, which lists the hits from front to back. They share the static Screen, so
 * the numbers in the touch tests hold only in the window of 1080 by 1920 that Dispose restores.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;
using Engine.UI;

namespace Engine.Tests.UI;

public sealed class CanvasTests : EngineTest
{
    public override void Dispose()
    {
        Screen.Resize(1080, 1920);
        base.Dispose();
    }

    [Theory]
    [InlineData(1080, 1920, 1080, 1920)]
    [InlineData(540, 960, 1080, 1920)]
    [InlineData(1600, 1000, 3072, 1920)]
    [InlineData(500, 2000, 1080, 4320)]
    public void A_root_canvas_shows_its_reference_size_in_every_window(int width, int height, float unitsWide, float unitsHigh)
    {
        // The smaller of the two window ratios gives the scale: for 1600 by 1000 these are 1600 /
        // 1080 = 1.48 and 1000 / 1920 = 0.5208, so the canvas becomes 1600 / 0.5208 = 3072 units
        // wide.
        Screen.Resize(width, height);
        var canvas = new SceneObject("canvas").Add<Canvas>();

        Assert.Equal(unitsWide, canvas.Rect.Width, 0.01f);
        Assert.Equal(unitsHigh, canvas.Rect.Height, 0.01f);
        RectTests.AssertCorners(canvas.Rect, 0, 0, width, height);
    }

    [Fact]
    public void Touches_find_graphics_from_front_to_back_and_respect_groups()
    {
        var canvas = new SceneObject("canvas").Add<Canvas>();
        var back = AddPatch("back", canvas.Owner);
        var through = AddPatch("through", canvas.Owner);
        var front = AddPatch("front", canvas.Owner);
        var lifted = AddPatch("lifted", back.Owner);
        var sheet = lifted.Owner.Add<Canvas>();
        (sheet.OverrideSorting, sheet.Order) = (true, 5);
        through.Owner.Add<CanvasGroup>().BlocksTouches = false;
        // Negative padding shrinks the area that takes touches, here from 440..640 to 470..610, so
        // x = 460 misses front but still hits back.
        front.TouchPadding = new Vector4(-70);

        Assert.Equal([lifted, front, back], FindTouched(540, 960));
        Assert.Equal([lifted, back], FindTouched(460, 960));
        Assert.Empty(FindTouched(430, 960));

        // An index beyond the last sibling puts back at the end and so before front; lifted stays
        // first through its own order.
        back.Owner.SiblingIndex = 5;
        Assert.Equal([lifted, back, front], FindTouched(540, 960));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_canvas_before_a_camera_fills_its_view_and_is_touched_through_it(bool isOrthographic)
    {
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Orthographic = isOrthographic;
        camera.Owner.SetPlace(new Vector3(5, 3, -20), Angles.FromEuler(10, 30, 0));
        var canvas = new SceneObject("canvas").Add<Canvas>();
        (canvas.Camera, canvas.PlaneDistance) = (camera, 40);

        Assert.Equal(new Vector2(1080, 1920), canvas.Rect.Size);
        var corner = camera.WorldToScreen(canvas.Owner.ToWorld(new Vector3(canvas.Rect.Area.Min, 0)));
        Assert.True(Vector3.Distance(new Vector3(0, 0, 40), corner) < 0.1f);

        var patch = AddPatch("patch", canvas.Owner);
        patch.Rect.AnchoredPosition = new Vector2(100, 200);
        // The patch is centred 100 and 200 units off the middle at (540, 960), so it spans x from
        // 540 to 740 and 530 misses it.
        Assert.Equal([patch], FindTouched(640, 1160));
        Assert.Empty(FindTouched(530, 1160));
        Assert.True(Vector2.Distance(new Vector2(640, 1160), patch.Rect.ToScreen(Vector2.Zero)) < 0.1f);

        // Without its camera the canvas is drawn as an overlay.
        camera.DestroyNow();
        Canvases.UpdateNow();
        Assert.Equal([patch], FindTouched(640, 1160));
    }

    static List<Graphic> FindTouched(float x, float y)
    {
        var found = new List<Graphic>();
        Canvases.FindTouched(new Vector2(x, y), found);
        return found;
    }

    static Patch AddPatch(string name, SceneObject parent)
    {
        var patch = new SceneObject(name, parent).Add<Patch>();
        patch.Rect.Size = new Vector2(200);
        return patch;
    }

    sealed class Patch : Graphic;
}
