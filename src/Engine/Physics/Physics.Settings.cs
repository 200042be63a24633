namespace Engine.Physics;

public static partial class Physics
{
    static float s_sleepThreshold;

    /// <summary>Solver iterations: 30 is full quality, 12 is enough for a slow machine.</summary>
    public static int SolverIterations { get; set; }

    /// <summary>Iterations that remove the velocity left by position corrections; 6 is full quality.</summary>
    public static int VelocitySolverIterations { get; set; }

    /// <summary>Hits slower than this don't bounce.</summary>
    public static float BounceThreshold { get; set; }

    /// <summary>Bodies whose energy per mass stays below this fall asleep.</summary>
    public static float SleepThreshold
    {
        get => s_sleepThreshold;
        set
        {
            if (s_sleepThreshold == value) return;
            s_sleepThreshold = value;
            PhysicsWorld.ApplySleepSpeed();
        }
    }

    /// <summary>The fastest turn, in radians a second, of bodies that don't set their own.</summary>
    public static float DefaultMaxAngularSpeed { get; set; }

    /// <summary>How fast overlapping bodies are pushed apart that don't set their own speed.</summary>
    public static float DefaultMaxDepenetrationSpeed { get; set; }

    /// <summary>If false, bodies still collide, but no contact callbacks are raised.</summary>
    public static bool ReportsContacts { get; set; }

    /// <summary>On: every query finds triggers, also one that doesn't ask for them.</summary>
    public static bool QueriesHitTriggers { get; set; }

    /// <summary>A counter of the physics by its name, such as "Contacts"; -1 for an unknown one.</summary>
    public static long Counter(string name)
    {
        if (!PhysicsWorld.Exists) return Counters.Names.Contains(name) ? 0 : -1;
        return Counters.Read(name);
    }

    static void ResetSettings()
    {
        SolverIterations = 30;
        VelocitySolverIterations = 6;
        BounceThreshold = 1;
        s_sleepThreshold = 0.005f;
        DefaultMaxAngularSpeed = 50;
        DefaultMaxDepenetrationSpeed = 10;
        ReportsContacts = true;
        QueriesHitTriggers = false;
    }
}
