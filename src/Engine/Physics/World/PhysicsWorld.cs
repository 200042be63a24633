using Engine.Loop;
using Jitter2;
using Jitter2.Dynamics;

namespace Engine.Physics;

/// <summary>The solver and its place in the frame. It is created with the first body or collider.</summary>
static partial class PhysicsWorld
{
    /// <summary>The number of substeps. It steadies stacks more than any number of iterations.</summary>
    public const int Substeps = 4;

    static readonly Dictionary<ulong, ColliderShape> s_shapes = [];
    static World? s_solver;

    static PhysicsWorld()
    {
        FreshStart.Add(Reset);
        FrameLoop.Add(FrameStep.PhysicsStep, -100, BeginPhysicsStep);
        FrameLoop.Add(FrameStep.PhysicsStep, 100, RunPhysicsStep);
        FrameLoop.Add(FrameStep.BeforeUpdate, -1000, ShowBetweenSteps);
        FrameLoop.Add(FrameStep.Update, 100, RunFrame);
        FrameLoop.Add(FrameStep.FrameEnd, 0, Counters.EndFrame);
    }

    public static World Solver => s_solver ??= CreateSolver();

    public static bool Exists => s_solver != null;

    /// <summary>Bodies slower than this fall asleep.</summary>
    public static float SleepSpeed => MathF.Sqrt(2 * MathF.Max(Physics.SleepThreshold, 0));

    public static void Add(ColliderShape shape, RigidBody body)
    {
        s_shapes.Add(shape.ShapeId, shape);
        body.AddShape(shape, MassInertiaUpdateMode.Preserve);
        Counters.Count(Counters.Work.TreeChange);
    }

    public static void Remove(ColliderShape shape, RigidBody body)
    {
        s_shapes.Remove(shape.ShapeId);
        body.RemoveShape(shape, MassInertiaUpdateMode.Preserve);
        Counters.Count(Counters.Work.TreeChange);
    }

    /// <summary>Ends the contact of two colliders that may no longer collide.</summary>
    public static void EndContacts(Collider a, Collider b)
    {
        if (a.Home == null || b.Home == null) return;
        foreach (var arbiter in a.Home.Solver.Contacts)
        {
            if (ContactPairs.Concerns(arbiter, a) && ContactPairs.Concerns(arbiter, b)) EndContact(arbiter);
        }
    }

    /// <summary>Ends a collider's contacts with all that it may no longer collide with.</summary>
    public static void EndForbiddenContacts(Collider collider)
    {
        if (collider.Home == null) return;
        foreach (var arbiter in collider.Home.Solver.Contacts)
        {
            var key = arbiter.Handle.Data.Key;
            var (a, b) = (ShapeOf(key.Key1).Collider, ShapeOf(key.Key2).Collider);
            if ((a == collider || b == collider) && !ContactFilter.Touch(a, b)) EndContact(arbiter);
        }
    }

    /// <summary>As for two colliders, for two bodies.</summary>
    public static void EndContacts(PhysicsBody a, PhysicsBody b)
    {
        foreach (var arbiter in a.Solver.Contacts)
        {
            if (arbiter.Body1 == b.Solver || arbiter.Body2 == b.Solver) EndContact(arbiter);
        }
    }

    public static void ApplySleepSpeed()
    {
        if (!Exists) return;
        foreach (var body in Solver.RigidBodies.Elements)
        {
            if (body.MotionType == MotionType.Dynamic) body.DeactivationThreshold = (SleepSpeed, SleepSpeed);
        }
    }

    public static ColliderShape ShapeOf(ulong id) => s_shapes[id];

    /// <summary>The solver counts in whole iterations per substep; full quality of both numbers is 8 and 4.</summary>
    static (int Solver, int Relaxation) Iterations => (
        Math.Max(1, (int)MathF.Round(Physics.SolverIterations * 8 / 30f)),
        Math.Max(1, (int)MathF.Round(Physics.VelocitySolverIterations * 4 / 6f)));

    static void EndContact(Arbiter arbiter)
    {
        ContactPairs.End(arbiter);
        Solver.Remove(arbiter);
    }

    static World CreateSolver()
    {
        var solver = new World
        {
            SubstepCount = Substeps,
            BroadPhaseFilter = new ContactSearch(),
        };
        solver.PreStep += ContactSearch.Run;
        solver.PostSubStep += ContactPairs.AddImpulses;
        return solver;
    }

    static void Reset()
    {
        ContactPairs.Clear();
        Triggers.Clear();
        ClearChanges();
        Joint.ClearChanges();
        s_shapes.Clear();
        s_solver?.Dispose();
        s_solver = null;
        Physics.Reset();
    }
}
