using Core.Analytics.LiveOps;

namespace Core.LiveOps.DartNight;

/// <summary>Repairs of a night that an older version saved, or that was interrupted.</summary>
public sealed partial class DartNightService
{
    const string FirstEventConsumed = "consumed";
    const string JoinRecoveryKey = "dart_night_join_recovered_v1";

    protected override void OnStateLoaded()
    {
        State.Bots.RemoveAll(static bot => bot == null);
        bool isChanged = State.HasEvent && CompleteTables();
        RebuildTrack();
        if (!State.HasEvent) return;

        RememberFirstEvent(FirstEventConsumed);
        bool isUnreported = !State.AnalyticsStartSent && IsFeatureEnabled;
        State.AnalyticsStartSent |= isUnreported;
        if (MintGrantIds() || isChanged || isUnreported) Save();
        if (isUnreported) LiveOpsAnalytics.Start(Context, StartParams.Add("migrated", true));
    }

    static void RememberFirstEvent(string eventId)
    {
        if (string.IsNullOrEmpty(Config.Get(FirstEventKey, ""))) Config.Set(FirstEventKey, eventId, ConfigFlags.Synced);
    }

    /// <returns>Whether anything was missing.</returns>
    bool CompleteTables()
    {
        if (State is { Steps: not null, RankRewards: not null, Multipliers.Count: > 0, ContentVersion: >= 1 }) return false;
        var legacy = DartNightConfig.LegacySettings;
        State.Steps ??= legacy.CaptureStepSnapshot();
        State.RankRewards ??= legacy.CaptureRankRewardSnapshot();
        if (State.Multipliers is not { Count: > 0 }) State.Multipliers = DartNightConfig.CaptureLegacyMultiplierSnapshot();
        if (State.ContentVersion < 1) State.ContentVersion = legacy.ContentVersion;
        return true;
    }

    /// <summary>
    /// A level that was never finished costs the streak. A player who saw the intro without joining is joined, once.
    /// </summary>
    void RecoverFromInterruption()
    {
        NotifyLevelExited();
        if (!HasActiveEvent || Joined || !IsStartSeen || Config.Get(JoinRecoveryKey, false)) return;
        Config.Set(JoinRecoveryKey, true, ConfigFlags.Synced);
        Join("recovery");
    }
}
