using System.Globalization;
using System.Numerics;
using Core.Gameplay;
using Engine.Dynamics;
using Engine.Loop;

namespace Core.Options;

/// <summary>What the solver is doing, and its settings while a level runs. Nothing here is saved.</summary>
sealed class PhysicsOptions : DebugOptions
{
    const string PhysicsCategory = "Physics";
    const int MinPhysicsRate = 15, MaxPhysicsRate = 240, MaxPhysicsStepsPerFrame = 10;

    /// <summary>Keeps the longest frame just short of a further step.</summary>
    const float StepMargin = 0.0001f;

    static readonly (string Label, string Counter)[] s_physicsCounters =
    [
        ("Active Dynamic Bodies", "Active Dynamic Bodies"), ("Active Kinematic Bodies", "Active Kinematic Bodies"),
        ("Static Colliders", "Static Colliders"), ("Rigidbodies", "Rigidbody"), ("Contacts", "Contacts"),
        ("Trigger Overlaps", "Trigger Overlaps"), ("Active Constraints", "Active Constraints"),
        ("Physics Queries / Frame", "Physics Queries"), ("Broadphase Changes / Frame", "Broadphase Adds/Removes"),
        ("Narrowphase Touches / Frame", "Narrowphase Touches"), ("Colliders Synced / Frame", "Colliders Synced"),
        ("Rigidbodies Synced / Frame", "Rigidbodies Synced"),
    ];

    [Option(PhysicsCategory, "Physics Memory (MB)", Sort = -20)]
    public float Physics_Memory => Physics.Counter("Physics Used Memory") is >= 0 and var bytes ? bytes / 1_048_576f : -1;

    [Option(PhysicsCategory, "Simulation Mode")]
    public PhysicsMode Physics_Simulation_Mode { get => Physics.Mode; set => Physics.Mode = value; }

    [Option(PhysicsCategory, "Physics Rate (Hz)", Min = MinPhysicsRate, Max = MaxPhysicsRate)]
    public int Physics_Rate
    {
        get => Math.Clamp((int)MathF.Round(1 / Time.PhysicsStep), MinPhysicsRate, MaxPhysicsRate);
        set => (Time.PhysicsStep, Physics_Steps_Per_Frame) = (1f / value, Physics_Steps_Per_Frame);
    }

    [Option(PhysicsCategory, "Maximum Physics Steps / Frame", Min = 1, Max = MaxPhysicsStepsPerFrame)]
    public int Physics_Steps_Per_Frame
    {
        get => Math.Clamp((int)MathF.Round(Time.MaxDelta / Time.PhysicsStep), 1, MaxPhysicsStepsPerFrame);
        set => Time.MaxDelta = MathF.Max(StepMargin, Time.PhysicsStep * value - StepMargin);
    }

    [Option(PhysicsCategory, "Simulate One Fixed Step")]
    public void Physics_Simulate_Step()
    {
        if (Physics.IsSteppedByScript) Physics.Simulate(Time.PhysicsStep);
        else Warn("Set Physics Simulation Mode to Script before simulating manually.");
    }

    [Option(PhysicsCategory, "Sync Transforms Now")] public void Physics_Sync_Transforms() => Physics.SyncPlaces();

    [Option(PhysicsCategory, "Dynamic Physics Adjust")]
    public bool Physics_Dynamic_Adjust
    {
        get => Adaptive != null && Adaptive.Enabled;
        set
        {
            PhysicsPerformanceManager.AdminForceEnabled = value;
            if (Adaptive != null) Adaptive.Enabled = value;
            else Warn("PhysicsPerformanceManager not present (menu scene?).");
        }
    }

    [Option(PhysicsCategory, "Dynamic Physics State")]
    public string Physics_Dynamic_State => Adaptive != null ? Adaptive.DebugState : "n/a (not in gameplay)";

    [Option(PhysicsCategory, "Force Level Physics Quality")]
    public LevelPhysicsQualityOverride Physics_Level_Quality
    {
        get => LevelSerializer.PhysicsQualityOverride;
        set => LevelSerializer.PhysicsQualityOverride = value;
    }

    [Option(PhysicsCategory, "Physics Quality (0-1)")]
    public string Physics_Quality =>
        Adaptive != null ? Adaptive.QualityNormalized.ToString("0.00", CultureInfo.InvariantCulture) : NotAvailable;

    [Option(PhysicsCategory, "Invoke Collision Callbacks")]
    public bool Physics_Callbacks { get => Physics.ReportsContacts; set => Physics.ReportsContacts = value; }

    [Option(PhysicsCategory, "Contact Group Calculations")]
    public bool Physics_Contact_Groups
    {
        get => Obstacle.MaintainContactGraph;
        set
        {
            Obstacle.MaintainContactGraph = value;
            Report($"Contact group calculations -> {(value ? "ON" : "OFF")}. Restart the level for a clean comparison.");
        }
    }

    [Option(PhysicsCategory, "Solver Iterations", Min = 1, Max = 50)]
    public int Physics_Solver_Iterations
    {
        get => Physics.SolverIterations;
        set => Report($"Physics solver iterations -> {Physics.SolverIterations = value}.");
    }

    [Option(PhysicsCategory, "Velocity Solver Iterations", Min = 1, Max = 20)]
    public int Physics_Velocity_Iterations
    {
        get => Physics.VelocitySolverIterations;
        set => Report($"Physics velocity solver iterations -> {Physics.VelocitySolverIterations = value}.");
    }

    [Option(PhysicsCategory)]
    static IEnumerable<OptionRow> GravityRows() => "XYZ".Select(static (name, axis) =>
    {
        var row = OptionRow.Value($"Physics_Gravity_{name}", $"Gravity {name}", () => Physics.Gravity[axis],
            value => Physics.Gravity = Physics.Gravity.WithElement(axis, value));
        return row with { Min = -100, Max = 100 };
    });

    [Option(PhysicsCategory, "Bounce Threshold", Min = 0.01, Max = 50, Step = 0.25)]
    public float Physics_Bounce_Threshold { get => Physics.BounceThreshold; set => Physics.BounceThreshold = value; }

    [Option(PhysicsCategory, "Sleep Threshold", Min = 0, Max = 1, Step = 0.001)]
    public float Physics_Sleep_Threshold { get => Physics.SleepThreshold; set => Physics.SleepThreshold = value; }

    [Option(PhysicsCategory, "Default Max Depenetration Velocity", Min = 0.1, Max = 200)]
    public float Physics_Max_Depenetration
    {
        get => Physics.DefaultMaxDepenetrationSpeed;
        set => Physics.DefaultMaxDepenetrationSpeed = value;
    }

    [Option(PhysicsCategory, "Default Max Angular Speed", Min = 0.1, Max = 200)]
    public float Physics_Max_Angular_Speed { get => Physics.DefaultMaxAngularSpeed; set => Physics.DefaultMaxAngularSpeed = value; }

    [Option(PhysicsCategory, "Queries Hit Triggers")]
    public bool Physics_Queries_Hit_Triggers { get => Physics.QueriesHitTriggers; set => Physics.QueriesHitTriggers = value; }

    static PhysicsPerformanceManager? Adaptive => PhysicsPerformanceManager.Instance;

    /// <summary>-1 for what the solver doesn't count.</summary>
    [Option(PhysicsCategory)]
    static IEnumerable<OptionRow> CounterRows() => s_physicsCounters.Select(static each =>
    {
        string name = "Physics_" + each.Counter.Replace(' ', '_').Replace('/', '_');
        return OptionRow.Value(name, each.Label, () => Physics.Counter(each.Counter)) with { Sort = -10 };
    });
}
