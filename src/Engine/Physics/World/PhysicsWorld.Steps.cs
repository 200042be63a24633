using Engine.Loop;
using Jitter2.Dynamics;

namespace Engine.Physics;

static partial class PhysicsWorld
{
    static readonly List<Rigidbody> s_prepared = [];

    // Bodies drawn between their last two poses.
    static readonly List<Rigidbody> s_shown = [];

    static bool s_isStepping;

    /// <summary>Counts steps from 1.</summary>
    public static int StepNumber { get; private set; }

    /// <summary>Objects are being moved only for drawing.</summary>
    public static bool IsShowing { get; private set; }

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
        for (int i = 0; i < s_shown.Count; i++) s_shown[i].ShowBetweenSteps(blend);
        PutBackDisplaced();
        IsShowing = false;
    }

    static void EndShowBetweenSteps()
    {
        if (s_shown.Count == 0) return;
        IsShowing = true;
        for (int i = 0; i < s_shown.Count; i++) s_shown[i].EndShowBetweenSteps();
        s_shown.Clear();
        PutBackDisplaced();
        IsShowing = false;
    }
}
