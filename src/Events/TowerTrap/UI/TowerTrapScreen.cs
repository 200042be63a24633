using System.Collections;
using Core.LiveOps.Traps;
using Core.Texts;
using Engine.Loop;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.TowerTrap;

/// <summary>The castle of the present stage, with the crowd on the player's ledge.</summary>
public sealed class TowerTrapScreen : LiveOpsPopup<TowerTrapEventController>
{
    /// <summary>The longest wait for those who fall.</summary>
    const float MaxBreakSeconds = 5;

    [Authored] TowerTrapTower m_tower = null!;
    [Authored] Text m_levelText = null!, m_playersText = null!, m_headerText = null!, m_grandPrizeAmountText = null!;
    [Authored] SceneObject m_skipButton = null!, m_avatarTemplate = null!, m_avatarParent = null!;
    [Authored] float m_skipArmDelay = 1;
    [Authored] float m_appearDuration = 0.25f, m_appearStagger = 0.04f;
    [Authored] TowerTrapCrowdSettings m_crowd = new();

    [Authored]
    float m_hopStartDelay = 0.75f, m_hopDuration = 0.5f, m_hopHeight = 160, m_followDelay = 0.45f, m_followStagger = 0.05f;
    [Authored] float m_breakDelay = 0.4f, m_shakeDuration = 1, m_fallStagger = 0.08f;

    /// <summary>The longest wait for a ledge to give way; on one that has no break to play, the delay of the falls.</summary>
    [Authored] float m_breakFallDelay = 0.2f;

    /// <summary>A ledge that has no break to play is hidden after this.</summary>
    [Authored] float m_breakHideDelay = 0.2f;
    [Authored] Feedback? m_shakeFeedback, m_breakFeedback, m_topFeedback;

    readonly List<TowerTrapAvatarView> m_racers = [];
    TrapEntry?[][] m_spots = [];
    string? m_builtRunId;
    bool m_isOpening, m_isHopping, m_fallShown;

    /// <summary>For the next showing.</summary>
    public OpenMode Mode { get; set; }

    protected override long ShownRemainingMs => Feature.Outcome != TowerTrapRunOutcome.TimedOut ? Feature.RemainingMs : 0;

    static bool OwesFall => Feature.EndsInFall && !Feature.FallShown;

    [Callable]
    public void OnInfoClicked() => Hub.TowerTrapInfoUI.Show();

    [Callable]
    public void OnCloseClicked()
    {
        if (m_isHopping) Feature.MarkShownProgress();
        Feature.NotifyScreenClosed(!m_isHopping);
        StopAllRoutines();
        Close();
        if (Feature.EndsInFall) Feature.SettleRun();
    }

    protected override void OnOpen()
    {
        m_isHopping = m_fallShown = false;
        m_skipButton.SetActive(false);
        if (Mode == OpenMode.Sequence) StartRoutine(ArmSkip());
        m_isOpening = true;
        m_tower.SetDragEnabled(true);
        base.OnOpen();
        m_isOpening = false;
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        Mode = OpenMode.Manual;
        ClearRacers();
    }

    protected override void Refresh()
    {
        if (m_isHopping || m_fallShown) return;
        ShowRun();
        m_tower.ScrollToStation(Feature.ShownProgress, animate: !m_isOpening);
        if (Feature.HasOwedHops || OwesFall) StartRoutine(HopsRoutine());
        else if (m_isOpening)
        {
            foreach (var (index, racer) in m_racers.Index()) racer.PlayAppear(index * m_appearStagger, m_appearDuration);
        }
    }

    static string HeaderKey() => Feature.Outcome switch
    {
        TowerTrapRunOutcome.Lost => TrapTexts.FailedKey,
        TowerTrapRunOutcome.TimedOut => TrapTexts.TimesUpKey,
        _ => Feature.Progress > 0 ? TrapTexts.CongratulationsKey : TrapTexts.InfoKey,
    };

    static Wait WaitAtMost(float seconds, Func<bool> isOver)
    {
        double end = Time.UnscaledNow + seconds;
        return Wait.For(() => isOver() || Time.UnscaledNow >= end);
    }

    /// <summary>Shows the run as far as the player has seen it.</summary>
    void ShowRun()
    {
        if (m_tower.BuiltWins != Feature.RequiredWins || m_builtRunId != Feature.RunId) m_tower.Build(Feature.RequiredWins);
        m_builtRunId = Feature.RunId;
        int station = Feature.ShownProgress;
        m_tower.ShowFrom(station);
        PlaceRacers(station);
        SetCounts(station, Feature.GetRemainingPlayers(station));
        m_headerText.Value = Loc.Get(HeaderKey(), ("n", Feature.RequiredWins));
        m_grandPrizeAmountText.Value = NumberFormat.Grouped(Feature.GrandPrizePot);
    }

    IEnumerator ArmSkip()
    {
        yield return Wait.RealSeconds(m_skipArmDelay);
        m_skipButton.SetActive(true);
    }

    void SetCounts(int station, int players)
    {
        m_levelText.Value = $"{station}/{Feature.RequiredWins}";
        m_playersText.Value = $"{players}/{Feature.LobbySize}";
    }

    /// <returns>The avatar on each spot.</returns>
    TowerTrapAvatarView?[] PlaceRacers(int station)
    {
        ClearRacers();
        m_spots = Feature.GetStationSpots(botSlots: m_tower.SpotCount - 1, m_crowd);
        var ledge = m_tower.GetStation(station);
        return [.. m_spots[station].Select((entry, spot) => entry is { } one ? Spawn(one, ledge, spot, isBehind: false) : null)];
    }

    TowerTrapAvatarView Spawn(TrapEntry entry, TowerTrapStation ledge, int spot, bool isBehind)
    {
        var view = m_avatarTemplate.Clone(m_avatarParent).Get<TowerTrapAvatarView>()!;
        view.Owner.Name = entry.IsPlayer ? "Racer_Self" : $"Racer_{spot}";
        view.Show(entry, ledge.Spot(spot));
        m_racers.Add(view);
        Sort(view, ledge, spot, isBehind);
        return view;
    }

    /// <summary>The player, on spot 0, is drawn in front of everybody.</summary>
    /// <param name="isBehind">Behind whoever else stands on that spot.</param>
    void Sort(TowerTrapAvatarView view, TowerTrapStation ledge, int spot, bool isBehind)
    {
        view.Order = 2 * (spot == 0 ? ledge.SpotCount : ledge.DepthRank(spot)) + (isBehind ? 0 : 1);
        TrapAvatarView.SortByOrder(m_racers);
    }

    void ClearRacers()
    {
        foreach (var racer in m_racers) racer.Discard();
        m_racers.Clear();
    }

    /// <summary>Also plays the wins, or the fall, that are added while it runs.</summary>
    IEnumerator HopsRoutine()
    {
        m_isHopping = true;
        m_tower.SetDragEnabled(false);
        var (run, delay) = (Feature.RunId, m_hopStartDelay);
        for (int from = Feature.ShownProgress; run == Feature.RunId && (from < Feature.Progress || OwesFall); from++)
        {
            m_fallShown = from >= Feature.Progress;
            if (m_fallShown) Feature.MarkFallShown();
            else Feature.MarkShownProgress();
            yield return PlayHop(from, from + 1, delay);
            if (m_fallShown) break;
            delay = m_followDelay;
            m_tower.ScrollToStation(from + 1, animate: true);
            yield return Wait.RealSeconds(m_tower.ScrollDuration);
        }

        if (Feature.HasPendingWin) m_topFeedback?.Play();
        m_isHopping = false;
        m_tower.SetDragEnabled(true);
        if (!m_fallShown) ShowRun();
    }

    /// <summary>The crowd hops up, and the ledge behind it crumbles with those who stayed.</summary>
    IEnumerator PlayHop(int from, int to, float delay)
    {
        var (source, target, views) = (m_tower.GetStation(from), m_tower.GetStation(to), PlaceRacers(from));
        var spots = Enumerable.Range(0, views.Length);
        int[] fallers = [.. spots.Where(spot => m_spots[from][spot]?.EliminationStep <= to).OrderByDescending(source.DepthRank)];
        int[] hoppers =
            [.. spots.Where(spot => m_spots[to][spot] != null).OrderBy(spot => spot == 0 ? -1 : target.DepthRank(spot))];
        yield return Wait.RealSeconds(delay);

        target.SetReached(hoppers.Length > 0);
        StartRoutine(CountUp(
            from, hoppers.Contains(0) ? to : from, Feature.GetRemainingPlayers(from), Feature.GetRemainingPlayers(to)));
        foreach (int spot in hoppers)
        {
            // A spot that is given up is taken by somebody from the unseen rest of the lobby.
            var view = views[spot] != null && !fallers.Contains(spot) ? views[spot]!
                : Spawn(m_spots[to][spot]!.Value, source, spot, isBehind: true);
            view.PlayHopTo(
                target.Spot(spot), m_hopHeight, m_hopDuration, onMidway: () => Sort(view, target, spot, isBehind: false));
            yield return Wait.RealSeconds(spot == 0 ? m_followDelay : m_followStagger);
        }

        yield return Wait.RealSeconds(m_hopDuration + m_breakDelay);
        yield return Crumble(source, [.. fallers.Select(spot => views[spot]!)]);
    }

    /// <param name="fallers">In the order in which they fall.</param>
    IEnumerator Crumble(TowerTrapStation ledge, List<TowerTrapAvatarView> fallers)
    {
        if (ledge.Shake())
        {
            m_shakeFeedback?.Play();
            ledge.BeginSway();
            yield return Wait.RealSeconds(m_shakeDuration);
        }

        m_breakFeedback?.Play();
        if (ledge.Break())
        {
            ledge.FollowUpAndDownOnly();
            yield return ledge.LetGoAfter > 0
                ? Wait.RealSeconds(ledge.LetGoAfter)
                : WaitAtMost(m_breakFallDelay, () => ledge.HasGivenWay);
        }

        foreach (var (index, view) in fallers.Index())
            view.PlayFall((ledge.IsBroken ? 0 : m_breakFallDelay) + index * m_fallStagger);
        ledge.EndSway();
        if (!ledge.IsBroken)
        {
            yield return Wait.RealSeconds(m_breakHideDelay);
            ledge.Owner.SetActive(false);
        }

        yield return WaitAtMost(MaxBreakSeconds, () => !fallers.Exists(static view => view.Owner.ActiveSelf));
    }

    IEnumerator CountUp(int fromStation, int toStation, int fromPlayers, int toPlayers)
    {
        for (float t = 0; t < 1; t += Time.UnscaledDelta / m_hopDuration)
        {
            SetCounts(t < 0.5f ? fromStation : toStation, (int)MathF.Round(float.Lerp(fromPlayers, toPlayers, t)));
            yield return null;
        }

        SetCounts(toStation, toPlayers);
    }

    public enum OpenMode
    {
        Manual,

        /// <summary>Opened by a flow: a tap anywhere goes on.</summary>
        Sequence,
    }
}
