using Engine.Loop;

namespace Foundation.Performance;

/// <summary>Frees memory on the system's low-memory warnings: a little at first, and more with each further warning.</summary>
public sealed class PerformanceService : Service<PerformanceService>
{
    /// <summary>Seconds since the last step before the next one may follow, from the first step on.</summary>
    static readonly float[] s_cooldowns = [0, 5, 10, 30];

    int m_step;
    double m_lastAction;

    public bool LowMemoryReported { get; private set; }

    public MemoryUsageLevel MemoryUsage
    {
        get
        {
            var memory = GC.GetGCMemoryInfo();
            if (memory.TotalAvailableMemoryBytes == 0) return MemoryUsageLevel.Unknown;
            return ((double)memory.MemoryLoadBytes / memory.TotalAvailableMemoryBytes) switch
            {
                < 0.5 => MemoryUsageLevel.Low,
                < 0.75 => MemoryUsageLevel.Medium,
                < 0.9 => MemoryUsageLevel.High,
                _ => MemoryUsageLevel.Critical,
            };
        }
    }

    public override void OnCreate()
    {
        base.OnCreate();
        App.LowMemory += OnLowMemory;
    }

    void OnLowMemory()
    {
        LowMemoryReported = true;
        double now = Time.SinceStart;
        if (now - m_lastAction < s_cooldowns[m_step]) return;
        m_lastAction = now;
        switch (m_step)
        {
            case 1:
                LogStep("hard GC");
                GCUtility.CollectHard(force: true);
                break;
            case 2:
                LogStep("unload assets");
                GCUtility.UnloadUnusedAssets(forced: false);
                break;
            default:
                LogStep($"trimmed {PrefabPool.TruncateAll()} prefab pool objects, "
                    + $"{Pool.TruncateAll()} generic pool objects, incremental GC");
                GCUtility.CollectIncremental();
                break;
        }

        m_step = m_step % 3 + 1;

        void LogStep(string step) => Log.Warning(FormattableString.Invariant($"Low memory — {step} (t={now:F1}s)"), this);
    }
}

/// <summary>How much of the machine's memory is in use, by all processes.</summary>
public enum MemoryUsageLevel
{
    Unknown,
    Low,
    Medium,
    High,
    Critical,
}
