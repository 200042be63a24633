using System.Numerics;
using Engine.Drawing;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Drawing;

public class CameraTests : EngineTest
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void World_viewport_and_screen_convert_both_ways(bool orthographic)
    {
        Screen.Resize(1000, 500);
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Orthographic = orthographic;
        camera.Owner.SetPlace(new Vector3(1, 2, -10), Angles.FromEuler(10, 20, 5));
        var point = new Vector3(2, 1.5f, 3);

        var screen = camera.WorldToScreen(point);
        Assert.Equal(camera.DistanceOf(point), screen.Z, 1e-4f);
        Near(point, camera.ScreenToWorld(screen));

        var ray = camera.ScreenToRay(new Vector2(screen.X, screen.Y));
        Near(point, ray.At(Vector3.Distance(ray.Origin, point)));

        // The matrices agree with the conversions.
        var clip = Vector4.Transform(new Vector4(point, 1), camera.View * camera.Projection);
        var viewport = camera.WorldToViewport(point);
        Assert.Equal(viewport.X * 2 - 1, clip.X / clip.W, 1e-4f);
        Assert.Equal(viewport.Y * 2 - 1, clip.Y / clip.W, 1e-4f);
        Assert.InRange(clip.Z / clip.W, -1, 1);
    }

    [Fact]
    public void Right_is_right_up_is_up_and_ahead_is_positive()
    {
        Screen.Resize(800, 600);
        var camera = new SceneObject("Camera").Add<Camera>();
        var seen = camera.WorldToViewport(new Vector3(1, 1, 5));
        Assert.True(seen.X > 0.5f && seen.Y > 0.5f);
        Assert.Equal(5, seen.Z, 1e-5f);
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(360, 960)]
    [InlineData(1600, 1000)]
    public void A_field_made_for_a_tall_window_is_whole_in_every_window(int width, int height)
    {
        Screen.Resize(width, height);
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.MinAspect = 9f / 16;
        float half = MathF.Tan(camera.FieldOfView * Angles.ToRadians / 2) * 10;
        foreach (var corner in new[] { new Vector3(half * 9 / 16, half, 10), new Vector3(-half * 9 / 16, -half, 10) })
        {
            var seen = camera.WorldToViewport(corner);
            Assert.InRange(seen.X, -1e-4f, 1 + 1e-4f);
            Assert.InRange(seen.Y, -1e-4f, 1 + 1e-4f);
        }
    }

    static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-3f, $"expected {expected}, got {actual}");
}
