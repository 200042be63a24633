namespace Engine.Physics;

public static partial class Physics
{
    /// <summary>How hard the solver works on a step; 30 is full quality, 12 is enough for a slow machine.</summary>
    public static int SolverIterations { get; set; } = 30;

    /// <summary>How hard it works to take out the speed that corrections leave behind; 6 is full quality.</summary>
    public static int VelocitySolverIterations { get; set; } = 6;

    /// <summary>Hits slower than this don't bounce.</summary>
    public static float BounceThreshold { get; set; } = 1;

    /// <summary>Bodies whose energy per mass stays below this fall asleep.</summary>
    public static float SleepThreshold { get; set; } = 0.005f;

    /// <summary>The fastest turn, in radians a second, of bodies that don't set their own.</summary>
    public static float DefaultMaxAngularSpeed { get; set; } = 50;

    /// <summary>Off: touching bodies push each other as ever, but nobody is told.</summary>
    public static bool ReportsContacts { get; set; } = true;

    /// <summary>A counter of the last step or frame by its name, such as "Contacts"; -1 for an unknown one.</summary>
    public static long Counter(string name) => throw new NotImplementedException();
}
