using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Loop;
using Engine.Objects;
using Jitter2;
using Jitter2.Collision;
using Jitter2.Dynamics;

namespace Engine.Dynamics;

/// <summary>The solver and its place in the frame. It is created with the first body or collider.</summary>
static class PhysicsWorld
{
    /// <summary>The number of substeps. It steadies stacks more than any number of iterations.</summary>
    public const int Substeps = 4;

    static readonly Dictionary<ulong, ColliderShape> s_shapes = [];
    static World? s_solver;
    static readonly List<Rigidbody> s_prepared = [];

    // Bodies drawn between their last two poses.
    static readonly List<Rigidbody> s_shown = [];

    static bool s_isStepping;
    static readonly List<Rigidbody> s_movedBodies = [];
    static readonly List<Rigidbody> s_displacedBodies = [];
    static readonly List<Collider> s_changedColliders = [];
    static readonly List<PhysicsBody> s_reweighedBodies = [];
    static readonly List<PhysicsBody> s_shiftedBodies = [];
    static SceneObject? s_parent;
    static Matrix4x4 s_worldToParent;
    static Quaternion s_turnToParent;

    static PhysicsWorld()
    {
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

    /// <summary>Counts steps from 1.</summary>
    public static int StepNumber { get; private set; }

    /// <summary>Objects are being moved only for drawing.</summary>
    public static bool IsShowing { get; private set; }

    /// <summary>The body whose object the physics itself is moving, so that this doesn't count as an outside change.</summary>
    public static PhysicsBody? MovingBody { get; set; }

    /// <summary>The solver counts in whole iterations per substep; full quality of both numbers is 8 and 4.</summary>
    static (int Solver, int Relaxation) Iterations => (
        Math.Max(1, (int)MathF.Round(Physics.SolverIterations * 8 / 30f)),
        Math.Max(1, (int)MathF.Round(Physics.VelocitySolverIterations * 4 / 6f)));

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

    /// <summary>For a body that the coming step must look at even though it sleeps.</summary>
    public static void Prepare(Rigidbody body) => s_prepared.Add(body);

    /// <summary>Advances the simulation and raises the contact callbacks.</summary>
    public static void Step(float seconds)
    {
        if (s_isStepping) throw new InvalidOperationException("The physics can't be stepped from within one of its own steps.");
        if (!(seconds > 0)) return;
        ApplyChanges();
        if (!Exists) return;
        s_isStepping = true;
        StepNumber++;
        try
        {
            Prepare(seconds);
            Solver.Step(seconds, multiThread: false);
            Follow();
            Triggers.Check();
            ContactPairs.Report();
            Triggers.Report();
        }
        finally { s_isStepping = false; }
    }

    public static void Moved(Rigidbody body) => s_movedBodies.Add(body);

    public static void Displaced(Rigidbody body) => s_displacedBodies.Add(body);

    public static void Changed(Collider collider) => s_changedColliders.Add(collider);

    public static void Shifted(PhysicsBody body) => s_shiftedBodies.Add(body);

    public static void NoteWeightChange(PhysicsBody body)
    {
        if (!s_reweighedBodies.Contains(body)) s_reweighedBodies.Add(body);
    }

    /// <summary>
    /// Takes over what has changed about objects. Called before each step and query, so that places in between have no effect.
    /// </summary>
    public static void ApplyChanges()
    {
        if (s_movedBodies.Count + s_changedColliders.Count + s_reweighedBodies.Count + s_shiftedBodies.Count == 0) return;
        for (int i = 0; i < s_movedBodies.Count; i++) s_movedBodies[i].Place.FollowObject();
        for (int i = 0; i < s_changedColliders.Count; i++) s_changedColliders[i].ApplyChange();
        foreach (var body in s_reweighedBodies)
        {
            if (body.IsAlive && !body.IsScenery) body.Component!.ApplyMass(body);
        }

        SettleShifts();

        Counters.Count(Counters.Work.SyncedBody, s_movedBodies.Count);
        Counters.Count(Counters.Work.SyncedCollider, s_changedColliders.Count);
        s_movedBodies.Clear();
        s_changedColliders.Clear();
        s_reweighedBodies.Clear();
    }

    /// <summary>Converts a world pose to a parent's space. Many bodies share a parent, so the last one is cached.</summary>
    public static Place ToParent(SceneObject? parent, Vector3 position, Quaternion rotation)
    {
        if (ReferenceEquals(parent, null)) return new Place(position, rotation);
        if (!ReferenceEquals(parent, s_parent))
        {
            s_parent = parent;
            s_worldToParent = parent.WorldToLocal;
            s_turnToParent = Quaternion.Conjugate(parent.Rotation);
        }

        return new Place(Vector3.Transform(position, s_worldToParent), Quaternion.Normalize(s_turnToParent * rotation));
    }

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

    internal static void Reset()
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

    static void Prepare(float seconds)
    {
        var solver = Solver;
        solver.SolverIterations = Iterations;
        solver.Gravity = Physics.Gravity;
        Joint.ApplyChanges();
        float substep = seconds / Substeps;
        foreach (var active in solver.RigidBodies.Active)
        {
            var body = ComponentOf(active);
            if (!ReferenceEquals(body, null)) body.BeforeStep(seconds, substep);
            IslandSleep.KeepAwake(active);
        }

        for (int i = 0; i < s_prepared.Count; i++)
        {
            var live = s_prepared[i].Live;
            if (live == null || live.Solver.IsActive) continue;
            live.BeginToWake();
            s_prepared[i].BeforeStep(seconds, substep);
        }

        for (int i = 0; i < s_prepared.Count; i++) s_prepared[i].FallAsleep(substep);
        s_prepared.Clear();
        ContactPairs.BeginStep();
    }

    /// <summary>Objects go where their bodies are now.</summary>
    static void Follow()
    {
        s_parent = null;
        foreach (var active in Solver.RigidBodies.Active)
        {
            var body = ComponentOf(active);
            if (ReferenceEquals(body, null) || !body.AfterStep()) continue;
            if (body.IsInterpolated) s_shown.Add(body);
        }

        PutBackDisplaced();
    }

    /// <summary>Null for scenery.</summary>
    static Rigidbody? ComponentOf(RigidBody solver) => (solver.Tag as PhysicsBody)?.Component;

    static void BeginPhysicsStep()
    {
        EndShowBetweenSteps();
        ApplyChanges();
    }

    static void RunPhysicsStep()
    {
        if (Physics.Mode == PhysicsMode.FixedStep) Step(Time.PhysicsStep);
    }

    /// <summary>Under <see cref="PhysicsMode.PerFrame"/>; a long frame is split, as the solver is made for short steps.</summary>
    static void RunFrame()
    {
        if (Physics.Mode != PhysicsMode.PerFrame) return;
        int parts = Math.Max(1, (int)MathF.Ceiling(Time.Delta / Time.PhysicsStep - 0.01f));
        for (int i = 0; i < parts; i++) Step(Time.Delta / parts);
    }

    static void ShowBetweenSteps()
    {
        if (s_shown.Count == 0) return;
        ApplyChanges();
        float blend = Physics.Mode == PhysicsMode.FixedStep ? Time.PhysicsBlend : 1;
        IsShowing = true;
        for (int i = 0; i < s_shown.Count; i++) s_shown[i].Place.ShowBetweenSteps(blend);
        PutBackDisplaced();
        IsShowing = false;
    }

    static void EndShowBetweenSteps()
    {
        if (s_shown.Count == 0) return;
        IsShowing = true;
        for (int i = 0; i < s_shown.Count; i++) s_shown[i].Place.EndShowBetweenSteps();
        s_shown.Clear();
        PutBackDisplaced();
        IsShowing = false;
    }

    static void SettleShifts()
    {
        foreach (var body in s_shiftedBodies)
        {
            if (body.IsAlive) body.SettleShift();
        }

        foreach (var body in s_shiftedBodies) body.ForgetShift();
        s_shiftedBodies.Clear();
    }

    /// <summary>Objects that hang under a body which moved by itself go back to where their own bodies are.</summary>
    static void PutBackDisplaced()
    {
        s_parent = null;
        for (int i = 0; i < s_displacedBodies.Count; i++) s_displacedBodies[i].Place.PutBack();
        s_displacedBodies.Clear();
    }

    static void ClearChanges()
    {
        s_movedBodies.Clear();
        s_displacedBodies.Clear();
        s_changedColliders.Clear();
        s_reweighedBodies.Clear();
        s_shiftedBodies.Clear();
        s_prepared.Clear();
        s_shown.Clear();
        s_parent = null;
    }
}

/// <summary>
/// Keeps a pushed or moved body awake. The solver decides at the end of a step which islands fall asleep in the next one, and
/// would include bodies that were disturbed since: they would hang in the air.
/// </summary>
static class IslandSleep
{
    public static void KeepAwake(RigidBody body)
    {
        if (QuietSeconds(body) == 0 && body.MotionType != MotionType.Static) StaysAwake(body.Island) = true;
    }

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "InternalSleepTime")]
    static extern ref float QuietSeconds(RigidBody body);

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "MarkedAsActive")]
    static extern ref bool StaysAwake(Island island);
}
