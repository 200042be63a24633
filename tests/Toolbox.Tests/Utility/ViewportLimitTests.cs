/*
 * Places an object by viewport coordinates, runs one frame with the soft limit on it and checks
 * where it ends up on the screen.
 */
using System.Numerics;
using Engine.Drawing;

namespace Toolbox.Tests.Utility;

public sealed class ViewportLimitTests : RuntimeTest
{
    /// <summary>
    /// A place well inside stays as it is. Further out ends closer to the edge, -0.1 at 0.0364 and
    /// -0.2 at 0.0221, but still inside.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 0.5f, 0.5f, 0.5f)]
    [InlineData(-0.1f, 0.5f, 0.0364f, 0.5f)]
    [InlineData(0.5f, -0.2f, 0.5f, 0.0221f)]
    [InlineData(9, 1.1f, 0.99f, 0.9636f)]     // however far it goes
    public void A_soft_limit_keeps_objects_on_the_screen(float x, float y, float limitedX, float limitedY)
    {
        var camera = new SceneObject("Camera") { Tag = Camera.MainTag }.Add<Camera>();
        camera.Orthographic = true;
        var o = new SceneObject("Coin") { Position = camera.ViewportToWorld(new Vector3(x, y, 5)) };
        o.Add<AnimationViewportSoftLimit>();
        RunFrames(1);
        var place = camera.WorldToViewport(o.Position);
        // The distance includes the depth, so the limit must leave that at 5.
        Assert.InRange(Vector3.Distance(place, new Vector3(limitedX, limitedY, 5)), 0, 0.001f);
    }
}
