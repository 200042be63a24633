using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using Core.UI;

namespace Core;

/// <summary>The screens of the league.</summary>
public static class BrumoLeagueScreens
{
    extension(UIController hub)
    {
        public FeatureScreen BrumoLeagueUI => hub.Slot(static hub => new FeatureScreen("features/brumo-league/Screen")
        {
            Opening = static cause => BrumoLeagueService.Instance.NotifyScreenOpened(cause),
            ClosesAlso = [hub.BrumoLeagueInfoUI, hub.BrumoLeagueFinishUI, hub.BrumoLeagueRewardsUI],
        });

        public FeatureScreen BrumoLeagueInfoUI => hub.Slot(
            static _ => new FeatureScreen("features/brumo-league/Info", ScreenLayer.Popups));

        public ResultsSlot BrumoLeagueFinishUI => hub.Slot(static _ => BrumoLeagueResults("features/brumo-league/Finish"));

        public ResultsSlot BrumoLeagueRewardsUI => hub.Slot(static _ => BrumoLeagueResults("features/brumo-league/Rewards"));
    }

    static ResultsSlot BrumoLeagueResults(string template) => new(template, BrumoLeagueService.Key)
    {
        ShowsWithoutRewards = true,
        ResultsOpened = static screen => BrumoLeagueService.Instance.NotifyResultsOpened(screen),
        ResultsClosed = static () => BrumoLeagueService.Instance.NotifyResultsClosed(),
    };
}
