using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The league in the menu: the cup of the player's tier, their rank, and the time that the week has left.</summary>
public sealed class BrumoLeagueMenuButton : LiveOpsMenuButton<BrumoLeagueService>
{
    [Authored] BrumoLeagueTierVisualConfig m_tierVisuals = null!;
    [Authored] Image m_leagueCup = null!, m_rankTextBG = null!;
    [Authored] Text m_rankText = null!;
    [Authored] SceneObject m_resultBadge = null!;

    BrumoLeagueTier? m_shownTier;
    int m_shownRank;

    /// <summary>A tap while the introduction waits for one.</summary>
    public event Action? IntroTapped;

    /// <summary>What this week's points look like; null outside of a league.</summary>
    public static Sprite? CurrentCollectible { get; private set; }

    [Authored] public Canvas HighlightCanvas { get; private set; } = null!;

    protected override ScreenSlot Opens => Hub.BrumoLeagueUI;

    /// <summary>On a week's last day there is nothing to start, and the time until the next week is shown instead.</summary>
    protected override string? Caption =>
        Face == MenuButtonFace.Active && !(Feature.HasLobby && Feature.HasParticipated) && WaitMs == 0
            ? Loc.Get("league.start") : null;

    protected override long ShownRemainingMs => WaitMs > 0 ? WaitMs : base.ShownRemainingMs;

    static long WaitMs => Feature.IsAwaitingNextWeek ? Feature.TimeUntilNextWeekMs : 0;

    protected override int PointsToCollect => Feature.NeedsIntro ? 0 : Feature.LastWinPoints;

    /// <summary>Such as "2d 5h", or "03:15:09" on the last day.</summary>
    public static string FormatWait(long ms)
    {
        var wait = TimeSpan.FromMilliseconds(Math.Max(TimeSpan.MillisecondsPerSecond, ms));
        return wait.Days > 0 ? DurationFormat.TwoUnits(wait)
            : DurationFormat.Clock((long)wait.TotalSeconds, alwaysShowHours: true);
    }

    public override void OnDestroy() => CurrentCollectible = null;

    public override bool WillBlockInput() =>
        MenuFlows.CanRun<BrumoLeagueEndOfWeekSequence>() || MenuFlows.CanRun<BrumoLeagueEndRewardSequence>()
        || MenuFlows.CanRun<BrumoLeagueWeekStartSequence>();

    /// <summary>No week begins before the session's first level, so until then an empty button would lead nowhere.</summary>
    protected override MenuButtonFace ChooseFace() =>
        !Feature.IsUnlocked ? base.ChooseFace()
        : Feature.HasPendingResult ? MenuButtonFace.Result
        : Feature.HasActiveLobby || !LiveOpsSessionPhase.IsInitial ? MenuButtonFace.Active : MenuButtonFace.Hidden;

    protected override void OnRefreshed()
    {
        if (Face is MenuButtonFace.Hidden or MenuButtonFace.Locked) return;
        if (m_shownTier != Feature.DisplayTier) ApplyTierVisual(Feature.DisplayTier);

        m_resultBadge.SetActive(Face == MenuButtonFace.Result && !Feature.HasEmptyResult);
        m_rankTextBG.Owner.SetActive(Feature.HasLobby);
        int rank = Feature.GetPlayerRank();
        if (rank != m_shownRank) m_rankText.Value = $"{m_shownRank = rank}";
    }

    protected override void OnTapped()
    {
        if (!BrumoLeagueOnlineGate.CheckOrWarn()) return;

        if (Feature.HasPendingResult) OpenResult();
        else if (Feature.NeedsIntro && IntroTapped != null) IntroTapped();
        else if (Feature.IsAwaitingNextWeek)
            Hub.ShowWarningText(Loc.Get("league.next_week_in", ("time", FormatWait(Feature.TimeUntilNextWeekMs))));
        else if (Feature.NeedsIntro) MenuFlows.Enqueue<BrumoLeagueTutorialSequence>();
        else base.OnTapped();
    }

    static void OpenResult()
    {
        LiveOpsSessionPhase.MarkPlayerResolve(BrumoLeagueService.QueueKey);
        if (Feature.ResultStage == BrumoLeagueResultStage.EventScreen) MenuFlows.Enqueue<BrumoLeagueEndOfWeekSequence>();
        else BrumoLeagueEndRewardSequence.TryEnqueueForced();
    }

    void ApplyTierVisual(BrumoLeagueTier tier)
    {
        m_shownTier = tier;
        if (!m_tierVisuals.TryGetVisual(tier, out var visual)) return;
        (m_leagueCup.Sprite, m_rankTextBG.Sprite, m_rankText.Style) = (visual.Badge, visual.RankBG, visual.Lettering);
        Burst.Collectible = CurrentCollectible = visual.Collectible;
    }
}
