using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Maths;

namespace Game.Tests.World.Arena;

public sealed class ShadowFitTests : GameTest
{
    [Fact]
    public void The_box_holds_the_level_lies_on_whole_texels_and_is_used_only_if_it_is_smaller()
    {
        var camera =
            new SceneObject("Camera") { Position = new Vector3(0, 9.6f, -56), EulerAngles = new Vector3(4, 0, 0) }.Add<Camera>();
        camera.FieldOfView = 22;
        var light = new SceneObject("Sun") { EulerAngles = new Vector3(50, 32, 0) }.Add<SunLight>().View;
        var slab = new MainLightShadowFit.Slab(Floor: 0, Height: 15, Near: 36, Distance: 70, Resolution: 2048, StockSide: 100);
        var fit = new MainLightShadowFit();

        var box = fit.Apply(camera, light, slab)!.Value;
        var level = new Bounds(new Vector3(-5, 0, -3), new Vector3(5, 14, 3));
        for (int i = 0; i < 8; i++) Assert.True(box.Contains(Vector3.Transform(level.Corner(i), light)));
        float texels = box.Min.X / box.Size.X * slab.Resolution;
        Assert.Equal(MathF.Round(texels), texels, 0.01f);
        Assert.Null(fit.Apply(camera, light, slab with { StockSide = box.Size.X - 1 }));
        Assert.Null(fit.Apply(camera, light, slab with { Floor = 200 }));
    }

    [Theory]
    [InlineData(9e-6f, true)]
    [InlineData(2e-5f, false)]
    public void A_floor_that_hardly_moves_keeps_the_last_fit(float rise, bool isKept)
    {
        // A level camera in the plane of the floor sees the slab, and no longer once it lies the least bit below.
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Orthographic = true;
        var light = new SceneObject("Sun") { EulerAngles = new Vector3(50, 32, 0) }.Add<SunLight>().View;
        var slab = new MainLightShadowFit.Slab(Floor: 0, Height: 15, Near: 1, Distance: 20, Resolution: 2048, StockSide: 100);
        var fit = new MainLightShadowFit();
        Assert.NotNull(fit.Apply(camera, light, slab));
        Assert.Equal(isKept, fit.Apply(camera, light, slab with { Floor = rise }) != null);
    }
}
