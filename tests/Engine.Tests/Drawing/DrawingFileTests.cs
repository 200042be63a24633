using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Fonts;
using SkiaSharp;

namespace Engine.Tests.Drawing;

/// <summary>Loading the renderer's assets from content files.</summary>
public sealed class DrawingFileTests : DrawingTest
{
    readonly string m_folder = Directory.CreateTempSubdirectory("effects").FullName;

    public DrawingFileTests()
    {
        App.ContentFolder = m_folder;
        DrawingModule.Connect();
        ContentModule.Connect();
    }

    [Fact]
    public void Effects_and_models_are_read_from_files()
    {
        File.WriteAllText(Path.Combine(m_folder, "puff.xml"), """
            <ParticleEffect lifetime="0.4 to 0.8" color="any of #FF0000, #00FF00">
              <Emission rate="5"><Bursts><Item count="20 to 30" time="0.1"/></Bursts></Emission>
              <Shape kind="Cone" angle="40"/>
              <Look mode="Tumbling" size="0 1, 1 0"/>
            </ParticleEffect>
            """);
        var effect = Assets.Load<ParticleEffect>("puff");
        Assert.Equal(0.8f, effect.Lifetime.Evaluate(0));
        Assert.Equal(MinMaxGradientMode.RandomColor, effect.Color.Mode);
        Assert.Equal(20, Assert.Single(effect.Emission.Bursts).Count.Evaluate(0, 0));
        Assert.Equal((ParticleShapeKind.Cone, ParticleMode.Tumbling), (effect.Shape.Kind, effect.Look.Mode));

        File.WriteAllText(Path.Combine(m_folder, "post.xml"), """
            <MeshModel><Parts><Box size="1 2 1"/><Capsule material="1" radius="0.5" position="0 2 0"/></Parts></MeshModel>
            """);
        var mesh = Assets.Load<Mesh>("post");
        Assert.Equal(2, mesh.SubMeshCount);
        Assert.Equal(2.5f, mesh.Bounds.Max.Y, 1e-4f);
    }

    [Fact]
    public void A_picture_beyond_the_budget_is_unloaded_while_unseen_and_comes_back_when_it_is_drawn()
    {
        if (!CanDraw) return;
        var (logo, renderer) = ShowLogo();
        long limit = TextureBudget.Limit;
        TextureBudget.Limit = 0;
        try
        {
            foreach (bool isSeen in (bool[])[true, false, true])
            {
                renderer.Owner.SetActive(isSeen);
                using var picture = DrawFrame();
                Assert.Equal(isSeen, logo.IsLoaded);
                if (isSeen) AssertColor(new Color(1, 0, 0), At(picture, 100, 50));
            }
        }
        finally { TextureBudget.Limit = limit; }
    }

    [Fact]
    public void A_picture_goes_on_showing_while_it_is_read_again_for_a_larger_window()
    {
        if (!CanDraw) return;
        ShowLogo();
        using var small = DrawFrame();
        int waits = TextureBudget.Waits;
        Screen.Resize(2000, 1000);
        try
        {
            using var large = DrawFrame();
            AssertColor(new Color(1, 0, 0), At(large, 1000, 500));
            Assert.Equal(waits, TextureBudget.Waits);
        }
        finally { Screen.Resize(Width, Height); }
    }

    [Fact]
    public void Pictures_that_are_hidden_follow_the_windows_size_too_and_no_screen_waits_for_them()
    {
        if (!CanDraw) return;
        var (logo, renderer) = ShowLogo();
        using (DrawFrame()) renderer.Owner.SetActive(false);
        int waits = TextureBudget.Waits;
        Screen.Resize(2000, 1000);
        try
        {
            Patience.Until(() => !logo.IsOutdated && !logo.IsReading, step: () => DrawFrame().Dispose());
            renderer.Owner.SetActive(true);
            using var large = DrawFrame();
            AssertColor(new Color(1, 0, 0), At(large, 1000, 500));
            Assert.Equal(waits, TextureBudget.Waits);
        }
        finally { Screen.Resize(Width, Height); }
    }

    [Fact]
    public void A_picture_that_cannot_be_read_any_more_is_reported_once_and_left_out()
    {
        if (!CanDraw) return;
        var (logo, _) = ShowLogo();
        logo.Unload();
        File.Delete(Path.Combine(m_folder, "logo.png"));
        for (int i = 0; i < 2; i++)
        {
            using var picture = DrawFrame();
            Assert.Equal(At(picture, 0, 0), At(picture, 100, 50));
        }

        Assert.Equal(["content/logo.png can't be read."], TakeProblems());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]  // what has been read stays, though there is no room for pictures that aren't drawn
    public void A_screen_appears_whole_when_its_pictures_are_read_and_no_frame_waits_for_them(bool isFull)
    {
        if (!CanDraw) return;
        WriteLogo();
        WriteLogo("second");
        Canvases.Connect();
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        canvas.ReferenceSize = new Vector2(Width, Height);
        var screen = new SceneObject("Screen", canvas.Owner);
        var plain = new SceneObject("Plain", screen).Add<Image>();
        (plain.Rect.Size, plain.Color) = (new Vector2(Width, Height), new Color(0, 0, 1));
        int waits = TextureBudget.Waits;
        long limit = TextureBudget.Limit;
        TextureBudget.FramesToRead = 3;
        if (isFull) TextureBudget.Limit = 0;
        try
        {
            var logo = Show("logo");
            Canvases.DrawWhenRead(screen);
            using (var before = DrawFrame()) AssertColor(Color.Black, At(before, 10, 10));

            RunFrames(1);
            var second = Show("second");
            Patience.Until(() => logo.IsReady && second.IsReady, step: () =>
            {
                RunFrames(1, seconds: 0);
                Assert.True(logo.IsLoaded && second.IsLoaded);
            });
            using var after = DrawFrame();
            AssertColor(new Color(0, 0, 1), At(after, 10, 10));
            AssertColor(new Color(1, 0, 0), At(after, 100, 50));
            Assert.Equal(waits, TextureBudget.Waits);
        }
        finally { (TextureBudget.FramesToRead, TextureBudget.Limit) = (0, limit); }

        Texture Show(string picture)
        {
            var logo = Assets.Load<Texture>(picture);
            logo.ReadAhead();
            var image = new SceneObject(picture, screen).Add<Image>();
            (image.Rect.Size, image.Sprite) = (new Vector2(40, 40), new Sprite(logo));
            return logo;
        }
    }

    [Fact]
    public void A_shader_of_the_games_own_gets_the_values_of_its_material()
    {
        if (!CanDraw) return;
        Directory.CreateDirectory(Path.Combine(m_folder, "shaders"));
        File.WriteAllText(Path.Combine(m_folder, "shaders", "flat.glsl"), """
            #include "scene"
            #pragma vertex
            #include "mesh"
            void main() { gl_Position = toScreen(toWorld(position)); }
            #pragma fragment
            uniform vec4 _Tint;
            uniform float _Dimming = 1.0;
            out vec4 result;
            void main() { result = vec4(_Tint.rgb * _Dimming, 1.0); }
            """);
        File.WriteAllText(
            Path.Combine(m_folder, "flat.xml"), """<Material shader="flat" colors="_Tint: #80FF00" numbers="_Dimming: 0.5"/>""");
        new SceneObject("Camera").Add<Camera>();
        var renderer = new SceneObject("Box").Add<MeshRenderer>();
        (renderer.Mesh, renderer.Material) = (Assets.Load<Mesh>("box"), Assets.Load<Material>("flat"));
        renderer.Owner.Position = new Vector3(0, 0, 2);
        using (var picture = DrawFrame()) AssertColor(new Color(0.25f, 0.5f, 0), At(picture, 100, 50));
        renderer.Overrides.Set(new ShaderProperty("_Dimming"), 1);
        using var changed = DrawFrame();
        AssertColor(new Color(0.5f, 1, 0), At(changed, 100, 50));
    }

    void WriteLogo(string name = "logo")
    {
        using var bitmap = new SKBitmap(4, 4);
        bitmap.Erase(SKColors.Red);
        using var data = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(m_folder, $"{name}.png"), data.ToArray());
    }

    (Texture Logo, SpriteRenderer Renderer) ShowLogo()
    {
        WriteLogo();
        new SceneObject("Camera").Add<Camera>();
        var logo = Assets.Load<Texture>("logo");
        var renderer = new SceneObject("Logo").Add<SpriteRenderer>();
        (renderer.Sprite, renderer.Owner.Position) = (new Sprite(logo, pixelsPerUnit: 1), new Vector3(0, 0, 2));
        return (logo, renderer);
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_folder, recursive: true);
    }
}
