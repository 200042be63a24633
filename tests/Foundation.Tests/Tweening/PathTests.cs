/*
 * Checks the geometry of tween paths and the tweens that move an object along them. The first
 * tests build path data and evaluate it directly, so they dispose it themselves. Where a path is
 * handed to a tween, the tween takes over the memory and the frames run by the base class drive it
 * to its end.
 */
using System.Numerics;
using Engine.Objects;
using Foundation.Tweening;
using Foundation.Unmanaged;

namespace Foundation.Tests.Tweening;

public sealed class PathTests : TweenTest
{
    /// <summary>
    /// The legs are 5 and 12 long, 17 in all, so distance-based time reaches the corner at 5/17.
    /// </summary>
    static readonly Vector3[] s_corner = [Vector3.Zero, new(3, 4, 0), new(3, 4, 12)];

    /// <summary>
    /// With equal treatment each leg takes half the time: t = 0.75 is halfway up the second leg, at
    /// z = 6. Values outside 0 to 1 extend the nearest leg in a straight line.
    /// </summary>
    [Theory]
    [InlineData(TweenPathDurationMode.DistanceBased, 5 / 17f, 3, 4, 0)]
    [InlineData(TweenPathDurationMode.TreatEqual, 0.5f, 3, 4, 0)]
    [InlineData(TweenPathDurationMode.TreatEqual, 0.75f, 3, 4, 6)]
    [InlineData(TweenPathDurationMode.DistanceBased, 1, 3, 4, 12)]
    [InlineData(TweenPathDurationMode.DistanceBased, 1 + 1 / 17f, 3, 4, 13)]   // straight on
    [InlineData(TweenPathDurationMode.DistanceBased, -5 / 17f, -3, -4, 0)]
    public void A_path_leads_through_its_points(TweenPathDurationMode mode, float t, float x, float y, float z)
    {
        using var path = new TweenPathData(s_corner, mode);
        Assert.True(Vector3.Distance(new Vector3(x, y, z), path.Evaluate(t)) < 1e-4f);
    }

    [Fact]
    public void A_path_without_length_stays_at_its_point()
    {
        using var path = new TweenPathData([Vector3.One, Vector3.One], TweenPathDurationMode.DistanceBased);
        Assert.Equal(Vector3.One, path.Evaluate(0.5f));
    }

    /// <summary>
    /// Both ways out, a kill before the first frame and a normal end, must release the path, so
    /// reading its length throws afterwards.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_path_is_freed_with_its_tween(bool isKilled)
    {
        var o = new SceneObject("Toy");
        var path = new TweenPathData(s_corner, TweenPathDurationMode.DistanceBased);
        var tween = o.JTLocalPath(path, Frame, JTEase.Linear);
        if (isKilled) tween.Kill();
        else RunFrames(1);
        Assert.Equal(isKilled ? Vector3.Zero : s_corner[2], o.LocalPosition);
        Assert.Throws<UnmanagedMemoryException>(() => path.TotalLength);
    }

    [Theory]
    [InlineData(true, -0.5f)]
    [InlineData(false, -1)]
    public void A_bent_path_leaves_the_straight_line_to_the_right(bool normalizeBend, float y) =>
        Assert.Equal(new Vector3(1, y, 0), TweenPathUtility.GetBentPath(Vector3.Zero, new Vector3(2, 0, 0), 1, normalizeBend).P1);

    [Fact]
    public void An_object_can_face_the_way_it_goes()
    {
        var o = new SceneObject("Rocket");
        var path = new SimpleTweenPathData(Vector3.Zero, new Vector3(5, 0, 0), new Vector3(10, 0, 0));
        // Travel along X means a heading of -90, plus the offset -80, which reads as 280. The
        // first frame turns by just 40 degrees, to 320, and the next two stop at the target
        // instead of overshooting. X is 10 * 3 / 8 = 3.75.
        o.JTPathSimpleWithRotation(path, 8 * Frame, JTEase.Linear, rotationSpeed: 40, rotationOffset: 10);
        RunFrames(1);
        Assert.Equal(320, o.EulerAngles.Z, 0.1f);
        RunFrames(2);
        Assert.Equal(280, o.EulerAngles.Z, 0.1f);
        Assert.Equal(3.75f, o.Position.X, 1e-3f);
    }
}
