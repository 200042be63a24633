using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using Core.UI;

namespace Core;

/// <summary>The screens of the league.</summary>
public sealed partial class UIController
{
    public FeatureScreen BrumoLeagueUI => field ??= new("features/brumo-league/Screen")
    {
        Opening = static cause => BrumoLeagueService.Instance.NotifyScreenOpened(cause),
        ClosesAlso = [BrumoLeagueInfoUI, BrumoLeagueFinishUI, BrumoLeagueRewardsUI],
    };

    public FeatureScreen BrumoLeagueInfoUI { get; } = new("features/brumo-league/Info", ScreenLayer.Popups);

    public ResultsSlot BrumoLeagueFinishUI { get; } = BrumoLeagueResults("features/brumo-league/Finish");

    public ResultsSlot BrumoLeagueRewardsUI { get; } = BrumoLeagueResults("features/brumo-league/Rewards");

    public MenuButtonSlot<BrumoLeagueMenuButton> BrumoLeagueButton { get; } = new("Brumo League");

    static ResultsSlot BrumoLeagueResults(string template) => new(template, BrumoLeagueService.Key)
    {
        ShowsWithoutRewards = true,
        ResultsOpened = static screen => BrumoLeagueService.Instance.NotifyResultsOpened(screen),
        ResultsClosed = static () => BrumoLeagueService.Instance.NotifyResultsClosed(),
    };
}
