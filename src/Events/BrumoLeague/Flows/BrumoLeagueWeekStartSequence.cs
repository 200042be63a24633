using Core.Analytics;

namespace Core.LiveOps.BrumoLeague;

/// <summary>Shows the table once when a new week has begun.</summary>
public sealed class BrumoLeagueWeekStartSequence() : BrumoLeagueSequence("WeekStart")
{
    protected override bool IsDue() => Feature.NeedsWeekStartIntro;

    protected override async Promise RunAsync()
    {
        if (Hub.BrumoLeagueUI.Show(true, OpenCause.Auto))
        {
            await WaitWhileShownAsync(Hub.BrumoLeagueUI);
            return;
        }

        Log.Warning(
            $"{BrumoLeagueService.LogTag} Week-start auto-open could not instantiate the screen; skipping it for this week.");
        Feature.AcknowledgeWeekStart();
    }
}
