using Jitter2;
using Jitter2.Collision;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// Runs collision detection before each step, in place of the solver's own, for two reasons. The solver's order differs from run
/// to run, and with it how a tower falls; this one depends only on the level. And in a new pair the lower shape comes first,
/// which makes tall stacks come to rest several times sooner.
/// </summary>
sealed class ContactSearch : IBroadPhaseFilter
{
    /// <summary>The share of an overlap that the solver corrects in one step, and the overlap that it tolerates.</summary>
    const float Correction = ContactData.Contact.BiasFactor, LeftOverlap = ContactData.Contact.AllowedPenetration;

    static readonly Action<IDynamicTreeProxy, IDynamicTreeProxy> s_look = Look;
    static readonly Comparison<Touch> s_byOrder = static (a, b) =>
        a.Order != b.Order ? a.Order.CompareTo(b.Order) : (a.A.ShapeId, a.B.ShapeId).CompareTo((b.A.ShapeId, b.B.ShapeId));

    static readonly List<Touch> s_new = [];
    static float s_seconds;

    /// <summary>Keeps the solver from searching again.</summary>
    public bool Filter(IDynamicTreeProxy proxyA, IDynamicTreeProxy proxyB) => false;

    public static void Run(TimeStep step)
    {
        s_seconds = step.StepDt;
        PhysicsWorld.Solver.DynamicTree.EnumerateOverlaps(s_look);
        s_new.Sort(s_byOrder);
        foreach (var touch in s_new) Register(touch);
        s_new.Clear();
    }

    static void Look(IDynamicTreeProxy proxyA, IDynamicTreeProxy proxyB)
    {
        var (a, b) = ((ColliderShape)proxyA, (ColliderShape)proxyB);
        if (!ContactFilter.MayTouch(a, b)) return;
        bool isKnown = PutInOrder(ref a, ref b);
        ref var bodyA = ref a.RigidBody.Data;
        ref var bodyB = ref b.RigidBody.Data;
        if (!NarrowPhase.MprEpa(a, b, bodyA.Orientation, bodyB.Orientation, bodyA.Position, bodyB.Position,
            out JVector pointA, out var pointB, out var normal, out float depth)) return;
        var touch = new Touch(a, b, pointA, pointB, normal, depth);
        if (isKnown) Register(touch);
        else s_new.Add(touch);
    }

    /// <summary>Keeps a pair in the order of its first contact. Returns whether it is in contact already.</summary>
    static bool PutInOrder(ref ColliderShape a, ref ColliderShape b)
    {
        if (PhysicsWorld.Solver.GetArbiter(a.ShapeId, b.ShapeId, out _)) return true;
        bool isKnown = PhysicsWorld.Solver.GetArbiter(b.ShapeId, a.ShapeId, out _);
        float heightA = a.RigidBody.Data.Position.Y, heightB = b.RigidBody.Data.Position.Y;
        if (isKnown || heightA > heightB || (heightA == heightB && a.ShapeId > b.ShapeId)) (a, b) = (b, a);
        return isKnown;
    }

    static void Register(in Touch touch)
    {
        CollisionManifold manifold = default;
        manifold.BuildManifold(touch.A, touch.B, touch.PointA, touch.PointB, touch.Normal);
        if (touch.Depth > 0.05f) Soften(ref manifold, touch);
        PhysicsWorld.Solver.RegisterContact(
            touch.A.ShapeId, touch.B.ShapeId, touch.A.RigidBody, touch.B.RigidBody, touch.Normal, ref manifold);
    }

    /// <summary>Deeper overlaps are resolved faster, so the depth is capped to respect the bodies' depenetration speed.</summary>
    static void Soften(ref CollisionManifold manifold, in Touch touch)
    {
        float most = LeftOverlap + MathF.Min(MaxSpeedOf(touch.A), MaxSpeedOf(touch.B)) * s_seconds / Correction;
        for (int i = 0; i < manifold.Count; i++)
        {
            float depth = JVector.Dot(manifold.ManifoldA[i] - manifold.ManifoldB[i], touch.Normal);
            if (depth > most) manifold.ManifoldA[i] -= touch.Normal * (depth - most);
        }
    }

    static float MaxSpeedOf(ColliderShape shape)
    {
        var body = shape.Collider.Home!.Component;
        return ReferenceEquals(body, null) ? float.PositiveInfinity : body.MaxDepenetrationSpeed;
    }

    readonly record struct Touch(ColliderShape A, ColliderShape B, JVector PointA, JVector PointB, JVector Normal, float Depth)
    {
        /// <summary>
        /// A hashed solve order: solved strictly bottom-up or top-down, stacks take longer to rest. It depends only on the
        /// position, since shape ids differ from level to level.
        /// </summary>
        public ulong Order { get; } = Scatter(Scatter(Scatter(0, PointA.X), PointA.Y), PointA.Z);

        static ulong Scatter(ulong order, float value) =>
            ulong.RotateLeft((order ^ BitConverter.SingleToUInt32Bits(value)) * 0x9E3779B97F4A7C15, 31);
    }
}
