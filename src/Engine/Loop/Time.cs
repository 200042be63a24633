namespace Engine.Loop;

/// <summary>
/// All clocks of the game, in seconds. They move once a frame and keep their values until the next one; <see cref="Provider"/> is
/// the source behind the stopwatch and the <see cref="WallClock"/>, and tests replace it.
/// </summary>
public static class Time
{
    /// <summary>Frames a second that the game is made for at most. Much of it would run too fast at more.</summary>
    public const int HighestFrameRate = 120;

    static long s_start = TimeProvider.System.GetTimestamp();
    static TimeProvider s_provider = TimeProvider.System;
    static double s_physicsDebt;
    static double s_sceneBegan;
    static float s_frameDelta;

    /// <summary>Scaled seconds since the last frame; within a physics step, the length of the step.</summary>
    public static float Delta { get; private set; }

    public static float UnscaledDelta { get; private set; }

    /// <summary>A smoothed <see cref="Delta"/>.</summary>
    public static float SmoothDelta { get; private set; }

    /// <summary>Scaled seconds since the start.</summary>
    public static double Now { get; private set; }

    /// <summary>
    /// Scaled seconds since a scene began to load last. For shaders, which know no doubles: in a game that is left open for days,
    /// <see cref="Now"/> becomes so large that they would move in visible steps.
    /// </summary>
    public static float SinceScene => (float)(Now - s_sceneBegan);

    public static double UnscaledNow { get; private set; }

    /// <summary>Counts frames from 1.</summary>
    public static int Frame { get; private set; }

    /// <summary>1 is normal speed, 0 stands still.</summary>
    public static float Scale { get; set; } = 1;

    /// <summary>The longest time that one frame may move the scaled clock by, before scaling.</summary>
    public static float MaxDelta { get; set; } = 1f / 3;

    public static float PhysicsStep { get; set; } = 0.02f;

    /// <summary>The time of the physics clock.</summary>
    public static double PhysicsNow { get; private set; }

    /// <summary>How far the current frame lies between the last two physics steps, from 0 to 1.</summary>
    public static float PhysicsBlend { get; private set; }

    /// <summary>Frames a second that the window aims at; below 1 means 60.</summary>
    public static int TargetFrameRate { get; set; } = 60;

    /// <summary>Real seconds since the start, also in the middle of a frame, and while the game stands still.</summary>
    public static double SinceStart => s_provider.GetElapsedTime(s_start).TotalSeconds;

    /// <summary>The date and time that the game lives by. It never goes back.</summary>
    public static DateTimeOffset UtcNow => WallClock.UtcNow;

    /// <summary><see cref="UtcNow"/> in the player's time zone.</summary>
    public static DateTimeOffset LocalNow => TimeZoneInfo.ConvertTime(UtcNow, s_provider.LocalTimeZone);

    public static WallClock WallClock { get; private set; } = new(s_provider);

    public static TimeProvider Provider
    {
        get => s_provider;
        set
        {
            s_provider = value;
            s_start = value.GetTimestamp();
            WallClock = new WallClock(value);
        }
    }

    internal static void BeginFrame(double seconds)
    {
        Frame++;
        UnscaledDelta = (float)seconds;
        UnscaledNow += seconds;
        s_frameDelta = Delta = Math.Min((float)seconds, MaxDelta) * Scale;
        SmoothDelta = Frame == 1 ? Delta : SmoothDelta + (Delta - SmoothDelta) * 0.2f;
        Now += Delta;
        s_physicsDebt += Delta;
    }

    internal static void BeginScene() => s_sceneBegan = Now;

    internal static bool BeginPhysicsStep()
    {
        // The tolerance keeps a game at exactly the physics rate from alternating between no step and two.
        if (s_physicsDebt < PhysicsStep - 1e-5) return false;
        s_physicsDebt -= PhysicsStep;
        PhysicsNow += PhysicsStep;
        Delta = PhysicsStep;
        return true;
    }

    internal static void EndPhysicsSteps()
    {
        Delta = s_frameDelta;
        PhysicsBlend = Math.Clamp((float)(s_physicsDebt / PhysicsStep), 0, 1);
    }

    /// <summary>Back to the state of a fresh start.</summary>
    internal static void Reset()
    {
        Provider = TimeProvider.System;
        (Frame, Scale, MaxDelta, PhysicsStep, TargetFrameRate) = (0, 1, 1f / 3, 0.02f, 60);
        (Delta, UnscaledDelta, SmoothDelta, PhysicsBlend) = (0, 0, 0, 0);
        (Now, s_sceneBegan, UnscaledNow, PhysicsNow, s_physicsDebt) = (0, 0, 0, 0, 0);
    }
}
