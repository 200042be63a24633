/*
 * Checks what the other drawing tests build on: that a window opens, that sorted drawables are
 * drawn from back to front, and that a multisampled target can be read. Where no window opens, the
 * first test fails and so reveals that the others passed unchecked.
 */
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Drawing;

public class WindowTests : DrawingTest
{
    [Fact]
    public void A_window_opens() => Assert.True(
        CanDraw, $"No window opens here, so the tests that look at pictures have checked nothing. {GameWindow.Problem}");

    [Fact]
    public void Drawables_cover_each_other_by_layer_order_and_distance()
    {
        if (!CanDraw) return;
        new SceneObject("Camera").Add<Camera>();
        var drawn = new List<string>();
        var drawables = new[]
        {
            new Drawable("near", 0, 0, 1, drawn), new Drawable("far", 0, 0, 9, drawn), new Drawable("in front", 0, 1, 9, drawn),
            new Drawable("behind", 0, -1, 1, drawn), new Drawable("top", 1, -5, 9, drawn),
        };
        foreach (var drawable in drawables) SortedDrawables.Add(drawable);
        DrawFrame();
        // SortedDrawables is static, so what a test adds it must take out again.
        foreach (var drawable in drawables) SortedDrawables.Remove(drawable);
        // Layer counts before order and order before distance, with the farther first: "top" comes
        // last despite its order of -5, and "behind" first although it is near.
        Assert.Equal(["behind", "far", "near", "in front", "top"], drawn);
    }

    [Fact]
    public void A_render_target_with_smooth_edges_can_be_read_once_resolved()
    {
        if (GraphicsDevice.Current is not { } device) return;
        using var target = new RenderTarget(device, 8, 8, samples: 4);
        device.SetTarget(target);
        device.Clear(new Color(1, 0.5f, 0));
        // Leaving the target ends drawing into it, so that its four samples a pixel can be
        // resolved before the picture is read.
        device.SetTarget(null);
        using var picture = Screenshot.Take(target);
        AssertColor(new Color(1, 0.5f, 0), At(picture!, 3, 3));
    }

    sealed class Drawable(string name, int sortingLayer, int order, float distance, List<string> drawn) : ISortedDrawable
    {
        public int SortingLayer => sortingLayer;

        public int SortingOrder => order;

        public float DistanceTo(Camera camera) => distance;

        /// <summary>
        /// Records the name instead of drawing, so the list shows the order of the calls.
        /// </summary>
        public void Draw(in DrawContext context) => drawn.Add(name);
    }
}
