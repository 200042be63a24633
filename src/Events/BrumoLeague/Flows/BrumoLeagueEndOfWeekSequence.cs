using Core.Analytics;

namespace Core.LiveOps.BrumoLeague;

/// <summary>Shows the final table of a week that has ended.</summary>
public sealed class BrumoLeagueEndOfWeekSequence() : BrumoLeagueSequence("EndOfWeek")
{
    protected override bool IsDue() => MayShowResult && Feature.ResultStage == BrumoLeagueResultStage.EventScreen;

    protected override async Promise RunAsync()
    {
        if (!IsDue()) return;
        Hub.BrumoLeagueUI.Show(true, OpenCause.Auto);
        await WaitWhileShownAsync(Hub.BrumoLeagueUI);

        // Skipped if the screen's own button has already done this.
        if (!IsDue()) return;
        Feature.AcknowledgeResultsScreen();
        BrumoLeagueEndRewardSequence.TryEnqueueForced();
    }
}
