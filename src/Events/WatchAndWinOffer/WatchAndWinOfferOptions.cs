using Core.LiveOps;
using Core.LiveOps.WatchAndWinOffer;

namespace Core.Options;

/// <summary>Resets the video ladder, and says who gets it when.</summary>
sealed class WatchAndWinOfferOptions : DebugOptions
{
    const string WatchAndWin = "Watch And Win Offer";

    [Option(WatchAndWin)] public bool AB_WatchAndWinOffer_Enabled => WatchAndWinOfferFeature.Enabled;
    [Option(WatchAndWin)] public bool Watch_And_Win_Enabled => WatchAndWinOfferConfig.Enabled;
    [Option(WatchAndWin)] public int Watch_And_Win_Unlock_Level => WatchAndWinOfferConfig.UnlockLevel;

    [Option(WatchAndWin)]
    public bool Watch_And_Win_Is_Payer => WatchAndWinOfferService.Instance.IsPayer;

    [Option(WatchAndWin)]
    public bool Watch_And_Win_Rewards_Banked => WatchAndWinOfferService.Instance.HasBankedRewards;

    [Option(WatchAndWin, "Window (UTC)")]
    public string Watch_And_Win_Window =>
        $"{WatchAndWinOfferConfig.StartHour:00}:{WatchAndWinOfferConfig.StartMinute:00} for "
        + $"{WatchAndWinOfferConfig.DurationMinutes} min";

    [Option(WatchAndWin)]
    static IEnumerable<OptionRow> WatchAndWinRows() => new LiveOpsRows<WatchAndWinOfferService>("Watch_And_Win")
    {
        Reset = static offer => offer.DebugResetEvent(),
        ResetName = "Reset_Watch_And_Win_Offer",
    }.Build();
}
