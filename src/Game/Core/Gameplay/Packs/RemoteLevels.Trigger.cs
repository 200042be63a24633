using DorvoBrumo.Backend;
using DorvoBrumo.Retention;

namespace Core.Gameplay;

/// <summary>Looks for a new pack whenever settings come from the server. One pack is fetched at a time.</summary>
public static partial class RemoteLevels
{
    const float DeferralSeconds = 2;

    /// <summary>The plan being carried out.</summary>
    static ManifestPlan? s_runningPlan;

    /// <summary>What to do when the present download has ended.</summary>
    static ManifestPlan? s_queuedPlan;

    /// <summary>The download is deferred until level 2, so that it doesn't disturb a new player's start.</summary>
    static bool s_deferredToLevel2;

    static int s_bootCount;
    static BackendRemoteConfig? s_hooked;

    /// <summary>A download is under way.</summary>
    public static bool IsUpdating => s_runningPlan != null;

    /// <summary>Called once the first scene is there, before any level is loaded.</summary>
    public static void Boot()
    {
        s_retirePending = s_deferredToLevel2 = false;
        s_runningPlan = s_queuedPlan = s_lastTargetPlan = null;
        s_bootCount++;
        _ = LevelSource.Root;
        if (RetentionAnalyticsService.IsFirstLaunch)
        {
            s_deferredToLevel2 = true;
            LogInfo("first launch — pack check deferred until level 2 starts");
            return;
        }

        CheckAndDownload();
    }

    public static void OnLevelStarted(int level)
    {
        if (level < 2 || !s_deferredToLevel2) return;
        s_deferredToLevel2 = false;
        LogInfo($"first launch: level {level} started — pack check in 2 s");
        StartDeferred().Forget();
    }

    static async Promise StartDeferred()
    {
        int boot = s_bootCount;
        await Promise.Wait(DeferralSeconds);
        if (boot == s_bootCount) CheckAndDownload();
    }

    static void CheckAndDownload()
    {
        var config = BackendService.Instance.RemoteConfig;
        if (config == s_hooked) return;
        s_hooked = config;
        config.Applied += Recheck;
        config.Ready += Recheck;
    }

    static void Recheck()
    {
        var plan = ReadManifestPlan();
        PersistManifestPlan(plan);
        if (s_runningPlan == null)
        {
            StartRun(plan).Forget();
            return;
        }

        if (plan.Kind == ManifestPlanKind.Ignore) return;
        var next = plan.Kind == ManifestPlanKind.KeepLastValid ? s_lastTargetPlan : plan;
        s_queuedPlan = next == s_runningPlan ? null : next;
    }

    static async Promise StartRun(ManifestPlan plan)
    {
        int boot = s_bootCount;
        s_runningPlan = plan;
        while (s_runningPlan != null && boot == s_bootCount)
        {
            await RunUpdate(s_runningPlan);
            if (boot == s_bootCount) (s_runningPlan, s_queuedPlan) = (s_queuedPlan, null);
        }
    }
}
