using System.Collections;
using Engine.Loop;
using Foundation.Feedbacks;

namespace Core.LiveOps.TowerTrap;

/// <summary>For each win the crowd hops up, and the ledge behind it crumbles with those who stayed.</summary>
public sealed partial class TowerTrapScreen
{
    /// <summary>The longest wait for those who fall.</summary>
    const float MaxBreakSeconds = 5;

    [Authored]
    float m_hopStartDelay =
        0.75f, m_hopDuration = 0.5f, m_hopHeight = 160, m_followDelay = 0.45f, m_followStagger = 0.05f;
    [Authored] float m_breakDelay = 0.4f, m_shakeDuration = 1, m_fallStagger = 0.08f;

    /// <summary>The longest wait for a ledge to give way; on one that has no break to play, the delay of the falls.</summary>
    [Authored] float m_breakFallDelay = 0.2f;

    /// <summary>A ledge that has no break to play is hidden after this.</summary>
    [Authored] float m_breakHideDelay = 0.2f;
    [Authored] Feedback? m_shakeFeedback, m_breakFeedback, m_topFeedback;

    static bool OwesFall => Feature.EndsInFall && !Feature.FallShown;

    static Wait WaitAtMost(float seconds, Func<bool> isOver)
    {
        double end = Time.UnscaledNow + seconds;
        return Wait.For(() => isOver() || Time.UnscaledNow >= end);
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
}
