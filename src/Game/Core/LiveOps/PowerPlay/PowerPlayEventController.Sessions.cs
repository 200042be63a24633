using Core.Analytics.LiveOps;
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>A session from its start to its settlement.</summary>
public sealed partial class PowerPlayEventController : IEventAtStake, ILevelListener
{
    public const string JoinSurfaceStartPopup = "start_popup", JoinSurfacePlayPopup = "play_popup";

    /// <summary>The inputs from which <see cref="m_rank"/> was computed.</summary>
    (long StartMs, long Minute, int Score, long LastScoreMs) m_rankedAt;
    int m_rank;

    public bool CanStartSession => IsUnlocked && IsWindowLive && !State.SessionActive && !IsOnCooldown && !HasResult;
    public long SessionStartMs => State.SessionStartMs;

    /// <summary>A session never outlives its day.</summary>
    public long EffectiveSessionEndMs => HasWindow ? Math.Min(State.SessionEndMs, WindowEndMs) : State.SessionEndMs;

    public bool IsSessionLive => State.SessionActive && NowMs < EffectiveSessionEndMs;
    public bool IsSessionExpired => State.SessionActive && !IsSessionLive;
    public long SessionRemainingMs => State.SessionActive ? Math.Max(0, EffectiveSessionEndMs - NowMs) : 0;
    public int SessionScore => State.SessionActive ? State.SessionScore : 0;
    public int BotCount => State is { SessionActive: true, Bots.Count: > 0 } ? State.Bots.Count : Settings.BotCount;
    public int? ContentVersion => State.SessionActive ? State.Race?.ContentVersion : null;

    /// <summary>The points that the last won level brought.</summary>
    public int LastWinPoints { get; private set; }

    /// <summary>The rivals move only when this changes.</summary>
    public long SessionMinute => State.SessionActive ? (BoardNowMs - SessionStartMs) / MinuteMs : 0;

    public int PlayerRank
    {
        get
        {
            var now = (SessionStartMs, SessionMinute, State.SessionScore, State.SessionLastScoreMs);
            if (m_rank == 0 || now != m_rankedAt) (m_rankedAt, m_rank) = (now, PowerPlayLeaderboard.PlayerRank(State, BoardNowMs));
            return m_rank;
        }
    }

    string IEventAtStake.WarningType => "PowerPlay";
    bool IEventAtStake.IsAtStake => IsUnlocked && IsSessionLive;

    static string PlayerName => PlayerProfile.Name.Length > 0 ? PlayerProfile.Name : Loc.Get("power_play.you");
    long BoardNowMs => Math.Min(NowMs, EffectiveSessionEndMs);

    /// <summary>The board of the running session, or else the final one of the last.</summary>
    public IReadOnlyList<PowerPlayBoardEntry> GetLeaderboard() =>
        State.SessionActive
            ? PowerPlayLeaderboard.BuildRanking(State, PlayerName, PlayerProfile.Icon, BoardNowMs)
            : State.ResolveBoard;

    public int PointsForDifficulty(LevelDifficulty difficulty) =>
        ((State.SessionActive ? State.Race : null) ?? Settings.Race).PointsForDifficulty(difficulty);

    /// <returns>The bonus for joining. Its minutes are banked: the caller starts them.</returns>
    public IReadOnlyList<Reward> StartSession(string joinSurface)
    {
        if (!CanStartSession) return [];
        var (settings, now, isFirst) = (Settings, NowMs, !State.JoinedWindow);
        State.JoinedWindow = State.SessionActive = true;
        (State.SessionStartMs, State.SessionEndMs) = (now, now + settings.SessionDurationMinutes * MinuteMs);
        (State.SessionScore, State.SessionLastScoreMs, LastWinPoints) = (0, 0, 0);
        (State.ResolveBoard, State.ResolveRank, State.ResolveScore) = ([], 0, 0);
        (State.Race, State.RunId, State.JoinBonusGrantId) = (settings.Race, $"{WindowId}_{now}", GrantIds.New());
        PowerPlayLeaderboard.GenerateBots(State, State.RunId, settings, PlayerLevel);
        State.SessionCount++;
        (State.StartPopupShownSerial, State.StartPopupSuppressionEndMs) = (State.StartPopupSerial, 0);
        ReportSessionStarted(isFirst, joinSurface);

        int minutes = settings.JoinInfiniteLivesMinutes;
        List<Reward> bonus = minutes > 0 ? [new(GameResourceType.InfiniteLives, minutes)] : [];
        using (TimedRewards.DeferActivation()) SaveAndPay(bonus, Transaction(JoinBonus, WindowId, State.JoinBonusGrantId));
        if (bonus.Count > 0)
            LiveOpsAnalytics.StepCompleted(Context, JoinBonus, null, JoinBonus, isAutoClaim: true, bonus, State.JoinBonusGrantId);
        RaiseChanged();
        return bonus;
    }

    int ILevelListener.ListeningOrder => 50;

    void ILevelListener.OnLevelWon(LevelWin win) => OnLevelWon(win.Level, win.Difficulty);

    public void OnLevelWon(int completedLevel, LevelDifficulty difficulty)
    {
        LastWinPoints = IsUnlocked && IsSessionLive ? Math.Max(0, PointsForDifficulty(difficulty)) : 0;
        if (LastWinPoints == 0) return;
        AddScore(LastWinPoints);
        ReportProgress(completedLevel, difficulty);
    }

    void AddScore(int points)
    {
        State.SessionScore = int.CreateSaturating(Math.Max(0, (long)State.SessionScore + points));
        State.SessionLastScoreMs = State.SessionScore > 0 ? NowMs : 0;
        SaveAndNotify();
    }

    /// <summary>Only fixes the result: the pause begins when the player has seen it, and the prize is paid after that.</summary>
    void SettleSessionIfExpired()
    {
        if (!IsSessionExpired) return;
        var (context, end, isTruncated) = (Context, EffectiveSessionEndMs, EffectiveSessionEndMs < State.SessionEndMs);
        (State.ResolveBoard, State.ResolveRank, State.ResolveScore) = ([.. GetLeaderboard()], PlayerRank, SessionScore);
        bool isWon = BuildRankRewards(ResolveRank).Count > 0;
        if (isWon) State.WonSessionCount++;
        State.WindowFinished = WonSessionCount >= MaxWinCount || (!isWon && Settings.FailEndsWindow);
        if (isWon) HoldPrize(end, isTruncated);

        (State.NeedsResolve, State.ResolvePresented) = (true, false);
        (State.ResolveWasSuccess, State.ResolveFinishedWindow) = (isWon, State.WindowFinished);
        State.ClearSession();
        Save();
        ReportSessionEnded(context, end, isTruncated);
        RaiseChanged();
    }
}
