using Core.AppQuit;
using Core.LiveOps;
using Core.Lives;
using Core.Stats;

namespace Core.Gameplay;

/// <summary>
/// Begins an attempt at a level and ends it, whatever its end is: the life, the statistics and what the events make of it. One that
/// the last run of the program left open ends at the next start.
/// </summary>
public sealed class AttemptService : Service<AttemptService>, IAppQuitGuard
{
    const char PayloadSeparator = '|';

    /// <summary>After everybody who changes something when an attempt that was left open ends.</summary>
    public override int ExecutionOrder => 100;

    string IAppQuitGuard.GuardKey => "attempt";

    /// <summary>Stored with all that an end changes, so that no attempt can end twice.</summary>
    static string LastEndedId
    {
        get => Config.Get("last_ended_attempt", "");
        set => Config.Set("last_ended_attempt", value, ConfigFlags.Synced);
    }

    public override void OnLateCreate() => AppQuitGuardService.Instance.Register(this);

    public void Begin(int level)
    {
        LifeService.Instance.BeginLevel();
        StatsService.Instance.BeginLevel(level);
        CurrentAttempt.Id = NewId();
    }

    /// <summary>Does nothing between attempts.</summary>
    /// <param name="win">What the attempt has won.</param>
    /// <param name="leftUtc">When the program was ended, if a life was at stake then.</param>
    public void End(EndCause cause, LevelWin? win = null, DateTime? leftUtc = null)
    {
        if (CurrentAttempt.Id is not { } id) return;
        if (cause != EndCause.Dropped)
        {
            Count(cause, leftUtc);
            if (win != null) LevelWinLiveOps.ApplyWin(win);
            else LevelListeners.Tell(listener => listener.OnLevelLost((FailCause)cause));
            LastEndedId = id;
        }

        CurrentAttempt.Id = null;
        RemoteLevels.ApplyPending();
    }

    bool IAppQuitGuard.TryCaptureState(out string? payload)
    {
        payload = (LifeService.Instance.HasUnlimited ? "1" : "0") + PayloadSeparator + CurrentAttempt.Id;
        return CurrentAttempt.Id != null;
    }

    void IAppQuitGuard.OnAbruptQuit(string payload, DateTime quitTimeUtc)
    {
        string[] parts = payload.Split(PayloadSeparator, 2);
        if (parts[^1] == LastEndedId) return;
        CurrentAttempt.Id = parts[^1];
        End(EndCause.Killed, leftUtc: parts[0] == "1" ? null : quitTimeUtc);
    }

    static void Count(EndCause cause, DateTime? leftUtc)
    {
        var (lives, stats) = (LifeService.Instance, StatsService.Instance);
        switch (cause)
        {
            case EndCause.Won:
                lives.OnLevelWon();
                stats.OnLevelWon();
                break;
            case EndCause.Lost:
                lives.OnLevelFailed();
                stats.OnLevelFailed();
                LevelCounters.OnLevelFailed(PlayerLevel.Value);
                break;
            case EndCause.GivenUp:
                lives.OnLevelQuit();
                stats.OnLevelQuit();
                break;
            case EndCause.Killed:
                if (leftUtc is { } time) lives.OnLevelAbandoned(time);
                stats.OnLevelFailed();
                break;
        }
    }

    static string NewId()
    {
        string session;
        try { session = CommonAnalyticsValues.SessionId; }
        catch (Exception) { session = CommonAnalyticsValues.LocalSessionId; }
        return $"{session}_{RandomString.GenerateUpperCaseAlphaNumeric(5)}";
    }
}
