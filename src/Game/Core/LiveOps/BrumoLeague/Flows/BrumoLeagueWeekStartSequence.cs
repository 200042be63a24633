using Core.Analytics;
using Core.Texts;

namespace Core.LiveOps.BrumoLeague;

/// <summary>Shows the table once when a new week has begun.</summary>
public sealed class BrumoLeagueWeekStartSequence() : BrumoLeagueSequence("WeekStart")
{
    const float LastWeekExtraSeconds = 1.5f;

    protected override bool IsDue() => Feature.NeedsWeekStartIntro;

    protected override async Promise RunAsync()
    {
        if (Hub.BrumoLeagueUI.Show(true, OpenCause.Auto))
        {
            if (Feature.UntoldRank is { } rank) Hub.ShowWarningText(DescribeLastWeek(rank), LastWeekExtraSeconds);
            await WaitWhileShownAsync(Hub.BrumoLeagueUI);
            return;
        }

        Log.Warning(
            $"{BrumoLeagueService.LogTag} Week-start auto-open could not instantiate the screen; skipping it for this week.");
        Feature.AcknowledgeWeekStart();
    }

    static string DescribeLastWeek(int rank)
    {
        string place = rank > 0 ? Loc.Get("league.last_place", ("n", rank)) : Loc.Get("league.finish.missed");
        return Feature.ResultToTier < Feature.ResultFromTier ? $"{place}\n{Loc.Get("league.status.rank_down")}" : place;
    }
}
