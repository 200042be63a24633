using System.Globalization;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Applies a quality value to the physics settings.</summary>
public sealed partial class PhysicsPerformanceManager
{
    /// <summary>A frame that is a little late still gets all its steps.</summary>
    const float MaximumDeltaHeadroom = 0.002f;

    static readonly List<Rigidbody> s_bodies = [];

    bool m_initialized;
    int m_maxIterations, m_maxVelocityIterations;

    /// <summary>The project's physics timestep, in seconds.</summary>
    public float BaseFixedDeltaTime { get; private set; }

    public static float CurrentFixedDeltaTime => Time.PhysicsStep;

    /// <summary>For the developers' panel.</summary>
    public string DebugState => string.Create(CultureInfo.InvariantCulture,
        $"q={m_quality:F2} h={Time.PhysicsStep * 1000:F1}ms solver={Physics.SolverIterations}/{Physics.VelocitySolverIterations} "
        + $"maxDelta={Time.MaxDelta * 1000:F1}ms bad={m_badTime:F2}s good={m_goodTime:F2}s");

    void CaptureBase()
    {
        if (m_initialized) return;
        m_initialized = true;
        BaseFixedDeltaTime = Time.PhysicsStep;
        (m_maxIterations, m_maxVelocityIterations) = (Physics.SolverIterations, Physics.VelocitySolverIterations);
    }

    void Apply()
    {
        float slowStep = MathF.Max(BaseFixedDeltaTime, 1 / MathF.Max(S.MinPhysicsStepHz, 1));
        Time.PhysicsStep = slowStep + m_quality * (BaseFixedDeltaTime - slowStep);
        int grace = m_levelStartTime > S.LevelStartGraceSeconds ? 2 : m_levelStartTime > 0 ? 1 : 0;
        SetIterations(
            Count(grace, S.MinSolverIterations, m_maxIterations),
            Count(grace, S.MinVelocitySolverIterations, m_maxVelocityIterations));
        Time.MaxDelta = MathF.Max(Time.PhysicsStep, TargetFrameTime * Time.Scale + MaximumDeltaHeadroom);
    }

    /// <summary>The iteration count for the current quality.</summary>
    /// <param name="grace">At the start of a level a whole multiple of the most.</param>
    int Count(int grace, int min, int max)
    {
        if (grace > 0) return grace * max;
        int low = Math.Max(1, Math.Min(min, max));
        return (int)MathF.Round(low + (max - low) * m_quality);
    }

    /// <summary>Bodies with their own iteration counts keep them.</summary>
    static void SetIterations(int iterations, int velocityIterations)
    {
        var (old, oldVelocity) = (Physics.SolverIterations, Physics.VelocitySolverIterations);
        if (iterations == old && velocityIterations == oldVelocity) return;
        (Physics.SolverIterations, Physics.VelocitySolverIterations) = (iterations, velocityIterations);
        foreach (var scene in Scenes.All)
        {
            foreach (var root in scene.Roots) root.GetAllBelow(s_bodies, includeInactive: true);
        }

        foreach (var body in s_bodies)
        {
            if (body.SolverIterations == old) body.SolverIterations = iterations;
            if (body.VelocitySolverIterations == oldVelocity) body.VelocitySolverIterations = velocityIterations;
        }

        s_bodies.Clear();
    }
}
