/*
 * Draws sprites from tiny textures made in code and checks the colours at chosen pixels: slicing
 * and tiling, textures that change between frames, and sorting groups. Picture makes a texture one
 * pixel high from a list of colours, and Show puts a sprite into the scene that the constructor's
 * camera sees. Each test changes a renderer, texture or group after a first frame and draws again.
 * Without a way to draw, the tests return early.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Drawing;

/// <summary>One unit is ten pixels, and (0, 0) the middle of the picture at pixel (100, 50).</summary>
public class SpriteTests : DrawingTest
{
    static readonly Color s_red = new(1, 0, 0), s_green = new(0, 1, 0), s_blue = new(0, 0, 1);

    public SpriteTests()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.BackgroundColor) = (true, 5, Color.Black);
        camera.Owner.Position = new Vector3(0, 0, -10);
    }

    [Fact]
    public void A_sliced_sprite_keeps_its_border_and_a_tiled_one_repeats()
    {
        if (!CanDraw) return;

        // Four columns: red border, two inner colours, red border. One pixel is one unit.
        var sprite = new Sprite("stripes", Picture(4, [s_red, s_green, s_blue, s_red]), new Area(0, 0, 4, 1),
            new Vector4(1, 0, 1, 0), pixelsPerUnit: 1);
        var renderer = Show(sprite, new Vector3(0, 0, 0));
        (renderer.DrawMode, renderer.Size) = (SpriteDrawMode.Sliced, new Vector2(10, 2));
        using (var sliced = DrawFrame())
        {
            // Ten units span columns 50 to 150. The borders keep one unit, or ten pixels, at
            // either end, and the inner two texels share the 80 pixels between them.
            AssertColor(s_red, At(sliced, 52, 50));
            // Columns 80 and 120 lie at the middle of the stretched texels, where filtering mixes
            // in least of the neighbour; the tolerance covers the rest.
            AssertColor(s_green, At(sliced, 80, 50), 9);
            AssertColor(s_blue, At(sliced, 120, 50), 9);
            AssertColor(s_red, At(sliced, 148, 50));
            AssertColor(Color.Black, At(sliced, 45, 50));
        }

        renderer.DrawMode = SpriteDrawMode.Tiled;
        using var tiled = DrawFrame();
        // The inner part is two units wide and so fits four times into the eight between the
        // borders. Tile 0 spans columns 60 to 80, with the middle of green at 65 and of blue at
        // 75.
        for (int tile = 0; tile < 4; tile++)
        {
            var left = At(tiled, 65 + tile * 20, 50);
            var right = At(tiled, 75 + tile * 20, 50);
            // Only the stronger colour is compared, because filtering blends texels this small.
            Assert.True(left.Green > left.Blue && right.Blue > right.Green, $"tile {tile}: {left}, {right}");
        }
    }

    [Fact]
    public void A_texture_that_changes_between_frames_leaves_the_others_alone()
    {
        if (!CanDraw) return;
        Texture steady = Picture(1, [s_green]), changing = Picture(1, [s_red]);
        Show(new Sprite("changing", changing, new Area(0, 0, 1, 1), pixelsPerUnit: 1), new Vector3(-3, 0, 0), scale: 4);
        Show(new Sprite("steady", steady, new Area(0, 0, 1, 1), pixelsPerUnit: 1), new Vector3(3, 0, 0), scale: 4);
        // Both textures must have been drawn once before the change, or the update would only be
        // part of their first use.
        DrawFrame().Dispose();
        // The bytes are red, green, blue and alpha, so the red pixel turns blue.
        changing.Update(0, 0, 1, 1, [0, 0, 255, 255]);
        using var drawn = DrawFrame();
        AssertColor(s_blue, At(drawn, 70, 50));
        AssertColor(s_green, At(drawn, 130, 50));
    }

    [Fact]
    public void Nothing_comes_between_the_members_of_a_group()
    {
        if (!CanDraw) return;
        var dot = new Sprite("dot", Picture(1, [Color.White]), new Area(0, 0, 1, 1), pixelsPerUnit: 1);
        var group = new SceneObject("Group").Add<SortingGroup>();
        var high = Show(dot, Vector3.Zero, s_red, 4);
        // Inside the group this order counts only among the members. Against the green sprite the
        // group's own order counts: 0 loses to 1, and 2 later wins.
        high.SortingOrder = 100;
        high.Owner.SetParent(group.Owner);
        var other = Show(dot, Vector3.Zero, s_green, 4);
        other.SortingOrder = 1;
        using (var behind = DrawFrame()) AssertColor(s_green, At(behind, 100, 50));
        group.SortingOrder = 2;
        using (var inFront = DrawFrame()) AssertColor(s_red, At(inFront, 100, 50));
        // Back at 0 the group would lose again, so red in the last picture can only come from the
        // member's own 100, which counts once the group is off.
        group.SortingOrder = 0;
        group.Enabled = false;
        using var alone = DrawFrame();
        AssertColor(s_red, At(alone, 100, 50));
    }

    static SpriteRenderer Show(Sprite sprite, Vector3 position, Color? color = null, float scale = 1)
    {
        var renderer = new SceneObject("Sprite").Add<SpriteRenderer>();
        (renderer.Sprite, renderer.Color) = (sprite, color ?? Color.White);
        renderer.Owner.Position = position;
        renderer.Owner.LocalScale = new Vector3(scale);
        return renderer;
    }

    static Texture Picture(int width, Color[] colors)
    {
        var texture = new Texture("picture", width, 1);
        var pixels = new byte[width * 4];
        // Each pixel takes four bytes, written in the machine's byte order; on a little-endian one
        // the lowest byte, red, comes first, as Update expects.
        for (int i = 0; i < width; i++) BitConverter.TryWriteBytes(pixels.AsSpan(i * 4), colors[i].ToPremultipliedRgba32());
        texture.Update(0, 0, width, 1, pixels);
        return texture;
    }
}
