/*
 * Draws small scenes and compares single pixels with the colours expected there. The constructor
 * sets up an orthographic camera, ShowBox adds boxes that glow in their own colour unless told
 * otherwise, and DrawFrame returns a picture that the test must dispose. Tests change objects
 * between frames to see that the next picture follows. Where nothing can be drawn they return
 * early and pass without having checked anything.
 */
using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Drawing;

/// <summary>Renders emissive objects without any other light.</summary>
public class SceneTests : DrawingTest
{
    static readonly Color s_red = new(1, 0, 0), s_green = new(0, 1, 0), s_blue = new(0, 0, 1);

    readonly Camera m_camera;

    public SceneTests()
    {
        m_camera = new SceneObject("Camera").Add<Camera>();
        m_camera.Orthographic = true;
        // This is half the visible height: 10 units on 100 rows make ten pixels a unit, so x = -5,
        // 0 and 5 land on columns 50, 100 and 150.
        m_camera.OrthographicSize = 5;
        m_camera.BackgroundColor = Color.Black;
        // The camera looks along positive z, so of two boxes the one with the smaller z is nearer.
        m_camera.Owner.Position = new Vector3(0, 0, -20);
    }

    [Fact]
    public void Near_bodies_hide_far_ones()
    {
        if (!CanDraw) return;
        ShowBox(s_red, new Vector3(0, 0, 5));
        var near = ShowBox(s_green, new Vector3(0, 0, 0));
        using (var picture = DrawFrame()) AssertColor(s_green, At(picture, 100, 50));
        // The view reaches 10 units to either side, so the box leaves it altogether and IsVisible
        // turns false with the next frame.
        near.Owner.Position = new Vector3(100, 0, 0);
        using (var picture = DrawFrame()) AssertColor(s_red, At(picture, 100, 50));
        Assert.False(near.IsVisible);
    }

    [Fact]
    public void Every_quality_shows_the_same_things_in_the_same_places()
    {
        if (!CanDraw) return;
        ShowBox(s_red, new Vector3(-5, 0, 5));
        ShowBox(s_green, new Vector3(-5, 0, 0));
        ShowBox(s_blue, new Vector3(5, 0, 0));
        // A quarter of the pixels forces the world into a smaller picture that is stretched
        // afterwards. The points checked lie in the middle of boxes and gaps, away from edges that
        // stretching blurs.
        var stretched = DrawQuality.Least with { MaxWorldPixels = Width * Height / 4 };
        // Full comes last because Current is static and would carry a cheaper quality into later
        // tests.
        foreach (var quality in (DrawQuality[])[.. DrawQuality.All, stretched, DrawQuality.Full])
        {
            DrawQuality.Current = quality;
            using var picture = DrawFrame();
            AssertColor(s_green, At(picture, 50, 50));
            AssertColor(Color.Black, At(picture, 100, 50));
            AssertColor(s_blue, At(picture, 150, 50));
        }
    }

    [Fact]
    public void Bodies_of_one_shape_keep_their_own_places_and_values()
    {
        if (!CanDraw) return;
        ShowBox(s_red, new Vector3(-5, 0, 0));
        var second = ShowBox(s_red, new Vector3(0, 0, 0));
        ShowBox(s_blue, new Vector3(5, 0, 0));
        // The three boxes share one mesh, so an override that leaked to another box, or a mixed-up
        // place, shows in the colours below.
        second.Overrides.Set(Material.ColorValue, s_green);
        using (var picture = DrawFrame())
        {
            AssertColor(s_red, At(picture, 50, 50));
            AssertColor(s_green, At(picture, 100, 50));
            AssertColor(s_blue, At(picture, 150, 50));
        }

        second.Overrides.Clear();
        using (var picture = DrawFrame()) AssertColor(s_red, At(picture, 100, 50));
    }

    [Fact]
    public void A_fading_body_shows_what_stands_behind_but_not_its_own_inside()
    {
        if (!CanDraw) return;
        ShowBox(s_red, new Vector3(0, 0, 5));
        var fading = ShowBox(s_blue, Vector3.Zero);
        fading.OwnMaterial().Blend = BlendMode.Normal;
        // Without culling the back faces could be drawn too. Blue at half strength laid over red
        // once gives 0.5 red and 0.5 blue; laid over it twice it would give 0.25 and 0.75.
        fading.OwnMaterial().Cull = CullMode.None;
        fading.Overrides.Set(Material.ColorValue, s_blue.WithAlpha(0.5f));
        using var picture = DrawFrame();
        AssertColor(new Color(0.5f, 0, 0.5f), At(picture, 100, 50));
    }

    [Fact]
    public void A_camera_that_is_off_can_take_a_picture()
    {
        // Asks for the device itself, since the picture goes to a target of its own and not to the
        // window.
        if (GraphicsDevice.Current is not { } device) return;
        ShowBox(s_green, Vector3.Zero).Owner.LocalScale = new Vector3(100, 100, 1);
        using var target = new RenderTarget(device, 16, 16, samples: 4);
        m_camera.Enabled = false;
        m_camera.Target = target;
        m_camera.Render();
        using var picture = Screenshot.Take(target);
        AssertColor(s_green, At(picture!, 8, 8));
    }

    [Fact]
    public void A_mesh_can_have_a_vertex_layout_of_its_own()
    {
        if (!CanDraw) return;
        // The colour starts at byte 12 of a Corner, after the three 4-byte floats of the position.
        // Offset and struct must change together.
        var vertices = new VertexStream<Corner>(MeshInputs.Position, MeshInputs.Color with { Offset = 12 });
        // Colours are packed with red in the lowest byte and alpha in the highest: 0xFF0000FF is
        // red, and 0xFFFF0000 further down is blue.
        vertices.Set([new(new(-1, -1, 0), 0xFF0000FF), new(new(-1, 1, 0), 0xFF0000FF), new(new(1, 1, 0), 0xFF0000FF),
            new(new(1, -1, 0), 0xFF0000FF)]);
        var mesh = new Mesh { Bounds = Bounds.Around(Vector3.Zero, new Vector3(2)) };
        mesh.UseStreams(vertices);
        mesh.SetIndices([0, 1, 2, 0, 2, 3]);
        ShowBox(Color.White, Vector3.Zero).Mesh = mesh;
        using (var first = DrawFrame()) AssertColor(s_red, At(first, 100, 50));

        // A change to a part of the mesh shows in the picture.
        foreach (ref var corner in vertices.Edit(0, 4)) corner = corner with { Color = 0xFFFF0000 };
        using var second = DrawFrame();
        AssertColor(s_blue, At(second, 100, 50));
    }

    [Fact]
    public void A_shadow_falls_along_the_light()
    {
        if (!CanDraw) return;
        var sun = new SceneObject("Sun").Add<SunLight>();
        sun.Owner.EulerAngles = new Vector3(0, 45, 0);
        var wall = ShowBox(Color.White, new Vector3(0, 0, 2), glow: 0);
        // The wall is 1 deep around z = 2, so its front lies at 1.5, which is 4.5 behind the
        // body's middle at -3. At 45 degrees the shadow's middle moves 4.5 units sideways, to
        // column 145.
        wall.Owner.LocalScale = new Vector3(30, 30, 1);
        var body = ShowBox(Color.White, new Vector3(0, 0, -3), glow: 0);
        // The body casts its shadow without being drawn; otherwise it would cover the lit wall at
        // column 100.
        body.Shadows = ShadowMode.Only;
        using var picture = DrawFrame();

        // The light goes as far to the right as into the picture: 4.5 units, at 10 pixels each.
        Assert.True(At(picture, 145, 50).Green < 20);
        Assert.True(At(picture, 100, 50).Green > 150);
    }

    [Fact]
    public void A_quiet_frame_allocates_nothing()
    {
        if (!CanDraw) return;
        for (int i = 0; i < 20; i++) ShowBox(s_red, new Vector3(i, 0, 0));
        // The first frames may still set things up, so they run before the measured ones.
        RunFrames(5);
        Assert.Equal(0, Allocations.Of(() => RunFrames(5)));
    }

    readonly record struct Corner(Vector3 Position, uint Color);

    static MeshRenderer ShowBox(Color color, Vector3 position, float glow = 1)
    {
        var renderer = new SceneObject("Box").Add<MeshRenderer>();
        renderer.Mesh = Assets.Load<Mesh>("box");
        var material = new ToyMaterial { BaseColor = color, Glow = glow, Gloss = 0, Rim = 0 };
        // The material is made here and not loaded as an asset, so its loading step is called by
        // hand, after the values are set.
        material.OnLoaded();
        renderer.Material = material;
        renderer.Owner.Position = position;
        renderer.Owner.LocalScale = new Vector3(2);
        return renderer;
    }
}
