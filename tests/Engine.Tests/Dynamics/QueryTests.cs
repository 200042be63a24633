/*
 * Checks the questions that can be asked of the physics world without running it: rays, swept
 * spheres, overlaps, nearest points and penetration. Each test places colliders without bodies and
 * asks straight away, with no frame in between, so the answers also show that new, moved and
 * switched-off colliders are taken into account at once. Distances are chosen just inside and just
 * outside the true surfaces, so an answer based on bounding boxes would fail.
 */
using System.Numerics;
using Engine.Dynamics;
using Engine.Objects;

namespace Engine.Tests.Dynamics;


public sealed class QueryTests : PhysicsTest
{
    [Fact]
    public void A_ray_finds_the_true_surface_of_the_first_wanted_collider()
    {
        var near = Scenery<SphereCollider>(new Vector3(0, 0, 3), layer: 5);
        var trigger = Scenery<BoxCollider>(new Vector3(0, 0, 5));
        trigger.IsTrigger = true;
        var far = Scenery<BoxCollider>(new Vector3(0, 0, 8));

        // The direction is 7 long, yet the distance must come out as 2.5, from the origin to the
        // sphere's near side at 3 - 0.5. The length of the direction therefore must not scale the
        // result.
        Assert.True(Physics.Raycast(default, Vector3.UnitZ * 7, out var hit));
        Assert.Equal(near, hit.Collider);
        AssertNear(new Vector3(0, 0, 2.5f), hit.Point, 1e-3f);
        AssertNear(-Vector3.UnitZ, hit.Normal, 1e-3f);
        Assert.Equal(2.5f, hit.Distance, 1e-3f);

        // Without the sphere's layer the trigger at 5 comes first, but it is passed over unless
        // triggers are asked for, as in the next query.
        Assert.True(Physics.Raycast(default, Vector3.UnitZ, out hit, layers: ~(1 << 5)));
        Assert.Equal(far, hit.Collider);
        Assert.True(Physics.Raycast(default, Vector3.UnitZ, out hit, layers: ~(1 << 5), hitTriggers: true));
        Assert.Equal(trigger, hit.Collider);
        Assert.False(Physics.Raycast(default, Vector3.UnitZ, 2.4f));
        // The ray starts inside the sphere, which then does not count as hit, and goes on to the
        // box behind.
        Assert.True(Physics.Raycast(new Vector3(0, 0, 3), Vector3.UnitZ, out hit));
        Assert.Equal(far, hit.Collider);
    }

    [Fact]
    public void A_swept_sphere_stops_where_it_first_touches()
    {
        var box = Scenery<BoxCollider>(new Vector3(0, 0, 5));
        Assert.True(Physics.SphereCast(new Vector3(0.6f, 0, 0), 0.25f, Vector3.UnitZ, out var hit, 10));
        Assert.Equal(box, hit.Collider);
        // The sphere's centre passes 0.1 outside the box's edge at x = 0.5, so it touches that
        // edge when it is sqrt(0.25² - 0.1²), about 0.23, short of 4.5: at 4.27. At x = 0.8 the
        // gap of 0.3 exceeds the radius, and a way of 4 ends 0.25 short.
        Assert.InRange(hit.Distance, 4.25f, 4.35f);
        AssertNear(new Vector3(0.5f, 0, 4.5f), hit.Point, 0.01f);
        Assert.True(hit.Normal.Z < 0);
        Assert.False(Physics.SphereCast(new Vector3(0.8f, 0, 0), 0.25f, Vector3.UnitZ, out _, 10));
        Assert.False(Physics.SphereCast(default, 0.25f, Vector3.UnitZ, out _, 4));
    }

    [Fact]
    public void Overlaps_fill_the_buffer_and_see_what_was_just_placed_or_removed()
    {
        var a = Scenery<BoxCollider>(default);
        var b = Scenery<BoxCollider>(new Vector3(2, 0, 0));
        var found = new Collider[8];
        // The facing sides are at 0.5 and 1.5, both 0.5 from the centre, so the two radii lie just
        // beyond and just short of touching.
        Assert.Equal(2, Physics.OverlapSphere(new Vector3(1, 0, 0), 0.51f, found));
        Assert.Equal(0, Physics.OverlapSphere(new Vector3(1, 0, 0), 0.49f, found));
        // With room for one the count is 1, though both boxes are in reach: it tells how many were
        // written.
        Assert.Equal(1, Physics.OverlapSphere(new Vector3(1, 0, 0), 5, found.AsSpan(0, 1)));
        Assert.Equal(2, Physics.OverlapCapsule(new Vector3(0, 1, 0), new Vector3(2, 1, 0), 0.51f, found));
        var turn = Engine.Maths.Angles.FromEuler(0, 0, 45);
        Assert.Equal(0, Physics.OverlapBox(new Vector3(1, 0, 0), new Vector3(0.45f, 0.45f, 1), Quaternion.Identity, found));
        // Half sizes of 0.45 leave a gap of 0.05 on either side. Turned by 45 degrees, the corners
        // reach 0.45 * sqrt(2), about 0.64, and enter both boxes.
        Assert.Equal(2, Physics.OverlapBox(new Vector3(1, 0, 0), new Vector3(0.45f, 0.45f, 1), turn, found));

        a.Owner.LocalPosition = new Vector3(0, 9, 0);
        Assert.Equal(1, Physics.OverlapSphere(new Vector3(1, 0, 0), 0.51f, found));
        b.Owner.SetActive(false);
        Assert.Equal(0, Physics.OverlapSphere(new Vector3(1, 0, 0), 0.51f, found));
    }

    [Fact]
    public void Nearest_points_and_penetration_are_those_of_the_true_surfaces()
    {
        var box = Scenery<BoxCollider>(default);
        AssertNear(new Vector3(0.5f, 0.2f, 0), box.ClosestPoint(new Vector3(3, 0.2f, 0)), 1e-3f);
        // A point inside the box is its own nearest point and is not moved out to the surface.
        AssertNear(new Vector3(0.1f, 0.2f, 0), box.ClosestPoint(new Vector3(0.1f, 0.2f, 0)), 1e-5f);

        var ball = Scenery<SphereCollider>(new Vector3(0, 0.9f, 0));
        // The ball reaches down to 0.4 and the box up to 0.5, hence 0.1. The direction is the one
        // in which the first collider has to move to come free of the second.
        Assert.True(Physics.Penetration(ball, box, out var direction, out float depth));
        AssertNear(Vector3.UnitY, direction, 1e-2f);
        Assert.Equal(0.1f, depth, 1e-3f);
        ball.Owner.LocalPosition = new Vector3(0, 1.01f, 0);
        Assert.False(Physics.Penetration(ball, box, out _, out _));
    }

    [Fact]
    public void A_ray_that_grazes_a_hull_never_meets_it_far_behind()
    {
        var hull = Scenery<ConvexCollider>(new Vector3(-1, 4, 0));
        // Pairs of points share an angle: i / 2 picks one of twelve corners and i % 2 its lower or
        // upper end. The result is a prism of radius 1 with an edge exactly on the plane x = 0, in
        // which the rays run.
        hull.Points = [.. Enumerable.Range(0, 24).Select(static i =>
            new Vector3(MathF.Cos(i / 2 * MathF.Tau / 12), i % 2 * 2 - 1, MathF.Sin(i / 2 * MathF.Tau / 12)))];
        for (float slope = -0.12f; slope < -0.05f; slope += 0.001f)
        {
            // Some slopes pass over the hull, and a miss is fine. If a hit is reported, it has to
            // lie within the hull's extent of 1 along Z.
            if (Physics.Raycast(new Vector3(0, 9.2f, -56), new Vector3(0, slope, 1), out var hit))
                Assert.InRange(hit.Point.Z, -1.1f, 1.1f);
        }
    }

    [Fact]
    public void Cans_and_hulls_are_solid_where_they_look_solid()
    {
        var can = Scenery<CylinderCollider>(default);
        can.Owner.LocalScale = new Vector3(1, 2, 1);
        AssertNear(new Vector3(0.5f, 1, 0.5f), can.Bounds.Max, 1e-3f);
        // The spot is inside the can's bounds but 0.57 from its axis, more than the radius of 0.5,
        // so the ray has to pass.
        Assert.False(Physics.Raycast(new Vector3(0.4f, 5, 0.4f), -Vector3.UnitY));

        var jewel = Scenery<ConvexCollider>(new Vector3(5, 0, 0));
        jewel.Points = ConvexCollider.BeveledBox(Vector3.One, 0.2f);
        Assert.True(Physics.Raycast(new Vector3(5.45f, 5, 0), -Vector3.UnitY, out var hit));
        // The bevel cuts the corner from (0.5, 0.3) to (0.3, 0.5), where x + y = 0.8. At 0.45 from
        // the middle the surface is therefore at 0.35 instead of 0.5.
        Assert.Equal(0.35f, hit.Point.Y, 1e-2f);
    }

    /// <summary>
    /// Adds no body, so what it makes is fixed scenery that moves only when a test moves its
    /// object.
    /// </summary>
    static T Scenery<T>(Vector3 position, int layer = 0) where T : Collider, new() =>
        new SceneObject(typeof(T).Name) { LocalPosition = position, Layer = layer }.Add<T>();
}
