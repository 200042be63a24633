using Core.Texts;
using Core.UI;
using Engine.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>
/// The week's table under a podium of its leaders; once the week is over, its final state and the continue button.
/// </summary>
public sealed class BrumoLeagueScreen : LiveOpsPopup<BrumoLeagueService>
{
    [Authored] BrumoLeagueTierView m_tierView = null!;
    [Authored] BrumoLeagueLadderView m_ladder = null!;
    [Authored] BrumoLeagueBoardView m_board = null!;

    /// <summary>There is much else to look at.</summary>
    const float LastWeekExtraSeconds = 1.5f;

    /// <summary>From the first place down.</summary>
    [Authored] List<AvatarView> m_podium = [];

    [Authored] SceneObject m_closeButton = null!, m_continueParent = null!;

    /// <summary>The table shrinks by this much for the continue button.</summary>
    [Authored] float m_resultsScrollBottomLift = 180;

    public event Action? InfoTapped;

    public static bool IsResultsMode => Feature.ResultStage == BrumoLeagueResultStage.EventScreen;

    [Authored] public Canvas InfoHighlightCanvas { get; private set; } = null!;

    protected override bool TellsLastResult => true;

    protected override long ShownRemainingMs => Feature.IsAwaitingNextWeek ? Feature.TimeUntilNextWeekMs : Feature.RemainingMs;

    [Callable]
    public void OnInfoClicked()
    {
        Hub.BrumoLeagueInfoUI.Show();
        Listeners.Notify(InfoTapped);
    }

    [Callable]
    public void OnCloseClicked()
    {
        Feature.NotifyScreenClosed(animationFinished: true);
        Close();
    }

    [Callable]
    public void OnContinueClicked()
    {
        OnCloseClicked();
        Feature.AcknowledgeResultsScreen();
        BrumoLeagueEndRewardSequence.TryEnqueueForced();
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        if (LastResult is { } rank) Hub.ShowWarningText(DescribeLastWeek(rank), LastWeekExtraSeconds);
    }

    protected override void Refresh()
    {
        var tier = Feature.DisplayTier;
        var entries = Feature.HasLobby ? Feature.GetLobby() : [];
        m_tierView.Show(tier);
        m_ladder.Show(tier);
        m_closeButton.SetActive(!IsResultsMode);
        m_continueParent.SetActive(IsResultsMode);

        foreach (var (place, avatar) in m_podium.Index())
        {
            avatar.Owner.SetActive(place < entries.Count);
            if (place < entries.Count) avatar.ShowWrapped(entries[place].IconIndex, entries[place].FrameIndex);
        }

        var table = m_board.Get<Rect>()!;
        table.OffsetMin = table.OffsetMin with { Y = IsResultsMode ? m_resultsScrollBottomLift : 0 };
        m_board.Show(new BrumoLeagueTable(entries, tier, Feature.PromoteCount, Feature.DemoteCount), Feature.EventId);
    }

    static string DescribeLastWeek(int rank)
    {
        string place = rank > 0 ? Loc.Get("league.last_place", ("n", rank)) : Loc.Get("league.finish.missed");
        return Feature.ResultToTier < Feature.ResultFromTier ? $"{place}\n{Loc.Get("league.status.rank_down")}" : place;
    }
}
