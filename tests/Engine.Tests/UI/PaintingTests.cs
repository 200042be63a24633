/*
 * Draws real frames of a canvas and checks single pixels of the picture. Each test returns at once
 * where CanDraw is false. The others build a tree under the shared m_canvas, mostly with AddPlain,
 * call DrawFrame and read colours with At. The probes are chosen so that each lies in an area only
 * one outcome can explain, which means that moving or resizing a graphic calls for new probes as
 * well.
 */
using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Engine.Tests.Drawing;
using Engine.UI;
using Engine.UI.Fonts;
using Engine.UI.Painting;

namespace Engine.Tests.UI;

public sealed class PaintingTests : DrawingTest
{
    static readonly Color s_red = new(1, 0, 0), s_blue = new(0, 0, 1), s_green = new(0, 1, 0), s_black = new(0, 0, 0);

    readonly Canvas m_canvas;

    public PaintingTests()
    {
        Canvases.Connect();
        m_canvas = new SceneObject("canvas").Add<Canvas>();
        // With the picture's own size as reference, a canvas unit is a pixel, so the numbers given
        // to AddPlain can be compared with those given to At.
        m_canvas.ReferenceSize = new Vector2(Width, Height);
    }

    [Fact]
    public void Graphics_cover_each_other_in_tree_order_and_fade_with_their_groups()
    {
        if (!CanDraw) return;
        var back = AddPlain(s_red, 100, 50, 80, 80, m_canvas.Owner);
        var front = AddPlain(s_blue, 120, 50, 80, 80, m_canvas.Owner);
        AssertColor(s_blue, At(DrawFrame(), 110, 50));

        // Half of the blue over half of the red gives (0.5, 0, 0.5) at x = 110, where the squares
        // 60..140 and 80..160 overlap.
        front.Owner.Add<CanvasGroup>().Alpha = 0.5f;
        AssertColor(new Color(0.5f, 0, 0.5f), At(DrawFrame(), 110, 50));

        back.Owner.SiblingIndex = 1;
        AssertColor(s_red, At(DrawFrame(), 110, 50));
    }

    [Theory]
    [InlineData(false, "red")]
    [InlineData(true, "blue")]    // the screen that shows it has just come back
    public void A_past_look_fades_over_the_new_one_if_it_was_seen(bool hasJustComeBack, string first)
    {
        if (!CanDraw) return;
        var part = AddPlain(s_red, 100, 50, 80, 80, m_canvas.Owner);
        DrawFrame();
        // In the first case both calls change nothing. In the second the part goes off and on
        // again without a frame between, so its red look no longer counts as seen and blue shows
        // at once.
        part.Owner.SetActive(!hasJustComeBack);
        part.Owner.SetActive(true);
        PastLook.Keep(part.Owner);
        part.Color = s_blue;

        // The fade has already begun in this frame, hence the wide tolerance.
        AssertColor(first == "red" ? s_red : s_blue, At(DrawFrame(), 100, 50), tolerance: 40);
        RunFrames(20);
        AssertColor(s_blue, At(DrawFrame(), 100, 50));
        // Whatever the past look added to the canvas must be gone once the fade is over; only the
        // part itself remains.
        Assert.Equal(1, m_canvas.Owner.ChildCount);
    }

    [Fact]
    public void A_past_look_moves_with_its_part()
    {
        if (!CanDraw) return;
        var part = AddPlain(s_red, 100, 50, 80, 80, m_canvas.Owner);
        part.Owner.LocalScale = new Vector3(0.5f);
        DrawFrame();
        PastLook.Keep(part.Owner);
        (part.Color, part.Owner.LocalScale) = (s_blue, Vector3.One);
        // The look was kept at half size, covering 80..120. Red at 130 shows that it grows with
        // its part to 60..140.
        AssertColor(s_red, At(DrawFrame(), 130, 50), tolerance: 40);
    }

    [Fact]
    public void A_past_look_is_clipped_as_its_part_was()
    {
        if (!CanDraw) return;
        var part = AddPlain(s_green, 100, 50, 10, 10, m_canvas.Owner).Owner;
        var window = new SceneObject("window", part).Add<ClipRect>();
        // The window covers 80..120, while the red square in it would reach from 60 to 140. So 115
        // must show red and 130 must be cut off.
        window.Rect.Size = new Vector2(40);
        AddPlain(s_red, 0, 0, 80, 80, window.Owner);
        DrawFrame();
        PastLook.Keep(part);
        // The kept look has to be drawn even though the part itself is now off.
        part.SetActive(false);

        var picture = DrawFrame();
        AssertColor(s_red, At(picture, 115, 50), tolerance: 40);
        AssertColor(s_black, At(picture, 130, 50));
    }

    [Fact]
    public void White_letters_stay_white_over_white_while_they_fade()
    {
        if (!CanDraw) return;
        App.ContentFolder = ShippedContent.Folder;
        AddPlain(Color.White, 100, 50, 200, 100, m_canvas.Owner);
        var text = new SceneObject("text", m_canvas.Owner).Add<Text>();
        var font = Assets.Load<Font>("fonts/Baloo2-ExtraBold");
        text.Style = new TextStyle { Font = font, Outline = 0.075f, OutlineColor = s_black, Drop = 0.07f };
        (text.Size, text.Value) = (100, "I");
        text.Owner.Add<CanvasGroup>().Alpha = 0.5f;

        var picture = DrawFrame();
        // If the face and the outline beneath it were faded one by one, the black would shine
        // through and turn this pixel grey.
        AssertColor(Color.White, At(picture, 100, 50));
        var row = Enumerable.Range(0, Width).Select(x => At(picture, x, 50).Red);
        // Black at half strength over white gives about 127. The darkest pixel of the row belongs
        // to the outline, so the row needs no exact letter width.
        Assert.InRange(row.Min(), 120, 135);    // the outline
    }

    [Fact]
    public void A_stretched_sprite_keeps_its_border_and_may_reach_beyond_its_rectangle()
    {
        if (!CanDraw) return;
        var texture = new Texture("frame", 30, 30);
        byte[] pixels = new byte[30 * 30 * 4];
        // Makes an opaque red frame around a green middle of 10 by 10 pixels. Pixel 465 has column
        // 15 and row 15; both 15 / 10 and 465 / 300 give 1, so byte 1, the green one, is set
        // instead of byte 0.
        for (int i = 0; i < 900; i++) (pixels[i * 4 + (i % 30 / 10 == 1 && i / 300 == 1 ? 1 : 0)], pixels[i * 4 + 3]) = (255, 255);
        texture.Update(0, 0, 30, 30, pixels);
        var image = AddPlain(Color.White, 100, 50, 60, 40, m_canvas.Owner);
        image.Sprite =
            new Sprite("frame", texture, new Area(0, 0, 30, 30), border: new Vector4(10), outset: new Vector4(10, 0, 0, 0));

        // The rectangle spans 70..130 and the outset adds 10 on the left only. The borders stay 10
        // wide, so red covers 60..70 and 120..130, and the green middle takes up the stretching.
        var picture = DrawFrame();
        AssertColor(s_red, At(picture, 62, 50));    // ten pixels beyond the left edge
        AssertColor(s_green, At(picture, 100, 50));
        AssertColor(s_red, At(picture, 128, 50));
        AssertColor(s_black, At(picture, 132, 50));
    }

    [Theory]
    [InlineData(FillDirection.LeftToRight, 0.25f, "1000 1000")]
    [InlineData(FillDirection.TopToBottom, 0.5f, "1111 0000")]
    [InlineData(FillDirection.Clockwise, 0.25f, "0011 0000")]
    [InlineData(FillDirection.Clockwise, 0.7f, "0011 1111")]
    [InlineData(FillDirection.CounterClockwise, 0.5f, "1100 1100")]
    [InlineData(FillDirection.CounterClockwise, 0, "0000 0000")]
    [InlineData(FillDirection.CounterClockwise, 1, "1111 1111")]
    public void A_partly_filled_image_shows_its_share(FillDirection direction, float amount, string expected)
    {
        if (!CanDraw) return;
        var image = AddPlain(s_red, 100, 50, 80, 80, m_canvas.Owner);
        (image.Fill, image.FillAmount) = (direction, amount);
        var picture = DrawFrame();
        string seen = "";
        // Probes two rows of four points, the upper row first, at x = 70, 90, 110 and 130.
        // Clockwise filling starts at the top: 0.7 is 252 degrees, which covers the right half and
        // the two lower left points at about 202 and 230 degrees.
        for (int i = 0; i < 8; i++)
            seen += (i == 4 ? " " : "") + (At(picture, 70 + i % 4 * 20, i < 4 ? 75 : 25).Red > 127 ? "1" : "0");
        Assert.Equal(expected, seen);
    }

    [Fact]
    public void Nested_clips_cut_together_and_outsiders_show_only_beyond_the_nearest()
    {
        if (!CanDraw) return;
        var outer = AddPlain(s_black, 100, 50, 100, 60, m_canvas.Owner);
        outer.Owner.Add<ClipRect>();
        var inner = AddPlain(s_black, 50, 0, 60, 60, outer.Owner);
        // The square is 60 wide, so a radius of 30 makes it a circle around (150, 50), of which
        // the outer clip, ending at x = 150, leaves only the left half.
        inner.Owner.Add<ClipRect>().Radius = 30;
        AddPlain(s_red, 0, 0, 200, 200, inner.Owner);
        // Outside turns round only the nearest clip; the outer one still cuts as usual, which is
        // why x = 45 stays black.
        AddPlain(s_blue, 0, 0, 200, 200, inner.Owner).MaskSide = MaskSide.Outside;

        var picture = DrawFrame();
        AssertColor(s_red, At(picture, 140, 50));
        AssertColor(s_black, At(picture, 155, 50)); // inside the inner circle, outside the outer clip
        // The point is in the square of the inner clip but 36.8 away from its middle, so it lies
        // outside the circle.
        AssertColor(s_blue, At(picture, 124, 24));  // the other way round
        AssertColor(s_blue, At(picture, 70, 50));
        AssertColor(s_black, At(picture, 45, 50));
    }

    [Fact]
    public void A_graphic_of_too_many_textures_hides_no_other()
    {
        if (!CanDraw) return;
        // The motley graphic comes first in the tree, so its failure happens before the red square
        // gets its turn.
        new SceneObject("motley", m_canvas.Owner).Add<Motley>();
        AddPlain(s_red, 100, 50, 80, 80, m_canvas.Owner);
        AssertColor(s_red, At(DrawFrame(), 100, 50));
        Assert.StartsWith("Exception in Motley.Draw()", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void A_mask_cuts_to_the_shape_of_its_image()
    {
        if (!CanDraw) return;
        var texture = new Texture("half", 16, 16);
        byte[] pixels = new byte[16 * 16 * 4];
        // Only alpha is set: opaque in the left eight columns, clear in the right eight. The mask
        // follows this shape, so of the image at 60..140 only 60..100 lets the red through.
        for (int i = 0; i < 256; i++) pixels[i * 4 + 3] = (byte)(i % 16 < 8 ? 255 : 0);
        texture.Update(0, 0, 16, 16, pixels);
        var shape = AddPlain(Color.White, 100, 50, 80, 80, m_canvas.Owner);
        shape.Sprite = new Sprite(texture);
        // The image is black where it is opaque; hiding it leaves only its effect on the child.
        shape.Owner.Add<Mask>().ShowsImage = false;
        AddPlain(s_red, 0, 0, 200, 200, shape.Owner);

        var picture = DrawFrame();
        AssertColor(s_red, At(picture, 80, 50));
        AssertColor(s_black, At(picture, 120, 50));
        AssertColor(s_black, At(picture, 50, 50));
    }

    [Fact]
    public void A_material_changes_each_pixel_or_how_it_meets_those_below()
    {
        if (!CanDraw) return;
        string folder = Directory.CreateTempSubdirectory("shaders-").FullName;
        Directory.CreateDirectory(Path.Combine(folder, "shaders"));
        // The shader is found by its file name in the shaders folder, and it builds on the
        // engine's canvas shader, adding only the finish step.
        File.WriteAllText(Path.Combine(folder, "shaders/hole.glsl"), """
            #define FINISH
            #include "canvas"
            uniform vec4 _Hole;
            vec4 finish(vec4 picture) { return distance(place.xy, _Hole.xy) < _Hole.z ? vec4(0.0) : picture; }
            """);
        App.ContentFolder = folder;
        var hole = new Material { Shader = "hole" };
        // The hole has its middle at (60, 50) and a radius of 20. There the shader returns nothing
        // and the green below shows; x = 90 is 30 away and stays red.
        hole.Values.Set(new ShaderProperty("_Hole"), new Vector4(60, 50, 20, 0));
        AddPlain(s_green, 100, 50, 200, 100, m_canvas.Owner);
        AddPlain(s_red, 100, 50, 200, 100, m_canvas.Owner).Material = hole;
        // Added blue leaves the red below as it is, which makes (1, 0, 1).
        AddPlain(s_blue, 160, 50, 20, 20, m_canvas.Owner).Material = new Material { Shader = "canvas", Blend = BlendMode.Add };

        var picture = DrawFrame();
        AssertColor(s_green, At(picture, 60, 50));
        AssertColor(s_red, At(picture, 90, 50));
        AssertColor(new Color(1, 0, 1), At(picture, 160, 50));
        // The content folder is let go before its files are deleted.
        App.ContentFolder = "";
        Directory.Delete(folder, true);
    }

    [Fact]
    public void Before_a_camera_graphics_and_sprites_cover_each_other_by_their_orders()
    {
        if (!CanDraw) return;
        var camera = new SceneObject("camera").Add<Camera>();
        (camera.Orthographic, camera.OrthographicSize) = (true, 0.5f);
        var sprite = new SceneObject("sprite").Add<SpriteRenderer>();
        (sprite.Sprite, sprite.Color, sprite.SortingOrder) = (new Sprite(Texture.White), s_green, 1);
        // The sprite is nearer than the canvas, at 5 against 10, so by distance alone it would
        // cover all graphics. The orders must win over that.
        sprite.Owner.Position = new Vector3(0, 0, 5);
        // Dividing by the texture's width makes the size independent of the texture. The sprite
        // covers 70..130, so 115 lies on it and 135 beside it.
        sprite.Owner.LocalScale = new Vector3(60f / Texture.White.Width);
        (m_canvas.Camera, m_canvas.PlaneDistance) = (camera, 10);
        AddPlain(s_red, 100, 50, 80, 80, m_canvas.Owner);
        var lifted = AddPlain(s_blue, 100, 50, 20, 20, m_canvas.Owner);
        var group = lifted.Owner.Add<SortingGroup>();
        group.SortingOrder = 2;

        var picture = DrawFrame();
        AssertColor(s_blue, At(picture, 100, 50));
        AssertColor(s_green, At(picture, 115, 50));
        AssertColor(s_red, At(picture, 135, 50));

        // With order 0 the blue square falls behind the sprite, whose order is 1.
        group.SortingOrder = 0;
        AssertColor(s_green, At(DrawFrame(), 100, 50));
        // Raising the whole canvas above the sprite brings the red square before it, too.
        m_canvas.Order = 2;
        AssertColor(s_red, At(DrawFrame(), 115, 50));
    }

    [Fact]
    public void A_raw_image_repeats_its_texture_beyond_the_edges()
    {
        if (!CanDraw) return;
        var texture = new Texture("tile", 2, 1);
        texture.Update(0, 0, 2, 1, [255, 0, 0, 255, 0, 0, 255, 255]);
        var image = new SceneObject("tiles", m_canvas.Owner).Add<RawImage>();
        (image.Texture, image.Rect.Size) = (texture, new Vector2(160, 40));
        // A part two textures wide shows the tile twice over 160 pixels, in four stripes of 40
        // with middles at 40, 80, 120 and 160.
        image.Part = new Area(0, 0, 2, 1);
        var tiled = DrawFrame();
        for (int i = 0; i < 4; i++) AssertColor(i % 2 == 0 ? s_red : s_blue, At(tiled, 40 + i * 40, 50));

        // Half a texture is one texel here, so the pattern now begins with blue. This covers
        // coordinates below zero as well.
        image.Part = new Area(-0.5f, 0, 2, 1);
        AssertColor(s_blue, At(DrawFrame(), 40, 50));
    }

    [Fact]
    public void Particles_stand_among_the_graphics_of_a_canvas_that_no_camera_sees()
    {
        if (!CanDraw) return;
        m_canvas.ReferenceSize = new Vector2(Width, Height) / 2;    // a unit is two pixels
        AddPlain(s_blue, 50, 25, 100, 50, m_canvas.Owner);
        var system = new SceneObject("sparks", m_canvas.Owner).Add<ParticleSystem>();
        system.Owner.Add<ParticleGraphic>();
        // In pixels this spans 120..140. It follows the particles in the tree and so hides their
        // right edge.
        var cover = AddPlain(s_green, 65, 25, 10, 50, m_canvas.Owner);
        var texture = new Texture("white", 1, 1);
        texture.Update(0, 0, 1, 1, [255, 255, 255, 255]);
        // A particle without speed stays in the middle and outlives the test's frames. Its 40
        // units are 80 pixels, 60..140, so 64 shows it and 56 does not.
        system.Effect = new ParticleEffect { Speed = 0, Size = 40, Lifetime = 10, Color = s_red };
        system.Effect.Look.Sprites = [new Sprite(texture)];
        system.Emit(1);

        var picture = DrawFrame();
        AssertColor(s_red, At(picture, 100, 50));
        AssertColor(s_red, At(picture, 64, 50));
        AssertColor(s_blue, At(picture, 56, 50));
        AssertColor(s_green, At(picture, 130, 50));

        // An additive particle leaves the blue below in place. The cover is turned off so that 130
        // shows the mixture.
        system.Effect.Look.Additive = 1;
        cover.Owner.SetActive(false);
        AssertColor(new Color(1, 0, 1), At(DrawFrame(), 130, 50));

        system.Clear();
        AssertColor(s_blue, At(DrawFrame(), 100, 50));
    }

    static Image AddPlain(Color color, float x, float y, float width, float height, SceneObject parent)
    {
        var image = new SceneObject("plain", parent).Add<Image>();
        image.Color = color;
        // Directly under a canvas, x and y count from its lower left corner to the middle of the
        // image. Under other parents the default anchors stay, and x and y are offsets from the
        // parent's middle.
        if (parent.Get<Canvas>() != null) image.Rect.AnchorMin = image.Rect.AnchorMax = Vector2.Zero;
        image.Rect.AnchoredPosition = new Vector2(x, y);
        image.Rect.Size = new Vector2(width, height);
        return image;
    }

    sealed class Motley : Graphic
    {
        protected override void Draw(QuadList quads)
        {
            // Each quad brings a texture of its own, more than one graphic may use, so an Add in
            // this loop throws out of Draw.
            for (int i = 0; i < 5; i++) quads.Add(new Texture("patch", 1, 1));
        }
    }
}
