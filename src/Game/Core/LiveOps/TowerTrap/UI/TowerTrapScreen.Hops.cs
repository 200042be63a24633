using System.Collections;
using Engine.Loop;
using Foundation.Feedbacks;

namespace Core.LiveOps.TowerTrap;

/// <summary>For each win the crowd hops up, and the ledge behind it crumbles with those who stayed.</summary>
public sealed partial class TowerTrapScreen
{
    [Authored] float m_hopStartDelay = 0.75f, m_hopDuration = 0.5f, m_hopHeight = 160, m_followDelay = 0.45f, m_followStagger = 0.05f;
    [Authored] float m_breakDelay = 0.4f, m_shakeDuration = 1, m_fallStagger = 0.08f;
    [Authored] Feedback? m_shakeFeedback, m_breakFeedback, m_topFeedback;

    IEnumerator HopsRoutine(int first)
    {
        m_isHopping = true;
        m_tower.SetDragEnabled(false);
        bool falls = Feature.EndsInFall && !Feature.FallShown;
        int reached = Feature.Progress;
        Feature.MarkShownProgress();
        for (int from = first; from < reached + (falls ? 1 : 0); from++)
        {
            if (from > first) yield return m_tower.ScrollToStation(from);
            if (from == reached) Feature.MarkFallShown();
            yield return PlayHop(from, from + 1, from == first ? m_hopStartDelay : m_followDelay);
        }
        if (!falls) yield return m_tower.ScrollToStation(reached);
        if (Feature.HasPendingWin) m_topFeedback?.Play();
        (m_isHopping, m_fallShown) = (false, falls);
        m_tower.SetDragEnabled(true);
        if (Feature.HasOwedHops || (Feature.EndsInFall && !Feature.FallShown)) Refresh();
    }

    IEnumerator PlayHop(int from, int to, float delay)
    {
        var (source, target, views) = (m_tower.GetStation(from), m_tower.GetStation(to), PlaceRacers(from));
        var spots = Enumerable.Range(0, views.Length);
        int[] fallers = [.. spots.Where(spot => m_spots[from][spot]?.EliminationStep <= to).OrderByDescending(source.DepthRank)];
        int[] hoppers = [.. spots.Where(spot => m_spots[to][spot] != null).OrderBy(spot => spot == 0 ? -1 : target.DepthRank(spot))];
        yield return Wait.RealSeconds(delay);

        target.SetReached(hoppers.Length > 0);
        StartRoutine(CountUp(
            from, hoppers.Contains(0) ? to : from, Feature.GetRemainingPlayers(from), Feature.GetRemainingPlayers(to)));
        foreach (int spot in hoppers)
        {
            // A spot that is given up is taken by somebody from the unseen rest of the lobby.
            var view = views[spot] != null && !fallers.Contains(spot) ? views[spot]!
                : Spawn(m_spots[to][spot]!.Value, from, spot, isBehind: true);
            view.StartRoutine(view.HopTo(target.Spot(spot), m_hopHeight, m_hopDuration));
            yield return Wait.RealSeconds(spot == 0 ? m_followDelay : m_followStagger);
        }
        yield return Wait.RealSeconds(m_hopDuration + m_breakDelay);

        source.Trigger("shake");
        m_shakeFeedback?.Play();
        yield return Wait.RealSeconds(m_shakeDuration);
        source.Trigger("break");
        m_breakFeedback?.Play();
        yield return Wait.RealSeconds(source.LetGoAfter);
        Routine[] falls = [.. fallers.Select((spot, k) => views[spot]!.StartRoutine(views[spot]!.Fall(k * m_fallStagger)))];
        foreach (var fall in falls) yield return fall;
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
