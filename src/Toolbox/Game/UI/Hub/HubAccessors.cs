/*
 * Gives features two kinds of shortcut on the hub: the coin counter, and the host of a flow found
 * by the type of sequence it runs. The coin properties all end in Counter, which asks
 * RewardCoinCollector on each read, and the sequence properties go through FlowOf and keep only
 * the host from its result. Nothing is cached here, so a read reflects what exists at that moment.
 */
using Core.LiveOps;
using Core.LiveOps.DartNight;
using Core.LiveOps.PowerPlay;
using Core.LiveOps.RoadRunner;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.TroubleTrap;
using Core.UI;

namespace Core;

/// <summary>Names for what each event finds in the menu: the counter that its coins fly to, and the files of its flows.</summary>
public static class HubAccessors
{
    /// <summary>All features share the menu's counter.</summary>
    static CoinView? Counter => RewardCoinCollector.Instance is var collector && collector != null ? collector.CoinView : null;

    extension(UIController hub)
    {
        // Null while there is no collector, so callers must cope without a counter.
        public CoinView? DailyTaskRevealCoinView => Counter;
        public CoinView? StepOfferRevealCoinView => Counter;
        public CoinView? DailyRewardRevealCoinView => Counter;
        public CoinView? WelcomeOfferRevealCoinView => Counter;
        public CoinView? PushTheTempoRevealCoinView => Counter;
        public CoinView? OnePlusOneOfferRevealCoinView => Counter;
        public CoinView? InviteFriendsRevealCoinView => Counter;
        public CoinView? ProgressOfferRevealCoinView => Counter;
        public CoinView? DorvoChoiceOfferRevealCoinView => Counter;
        public CoinView? DynamicDorvoChoiceOfferRevealCoinView => Counter;
        public CoinView? WatchAndWinOfferRevealCoinView => Counter;
        public CoinView? NewsRevealCoinView => Counter;
        public CoinView? ShopRevealCoinView => Counter;

        // Throws if no flow runs such a sequence, because FlowOf searches with First.
        public MenuFlow DartNightRewardSequence => hub.FlowOf<DartNightRewardSequence>().Host;
        public MenuFlow RoadRunnerResultSequence => hub.FlowOf<RoadRunnerResultSequence>().Host;
        public MenuFlow RoadRunnerStartSequence => hub.FlowOf<RoadRunnerStartSequence>().Host;
        public MenuFlow TroubleTrapResolveSequence => hub.FlowOf<TroubleTrapResolveSequence>().Host;
        // Looks up TroubleTrapMenuResolveSequence, whose name orders the words differently, and
        // not the TroubleTrapResolveSequence of the property above.
        public MenuFlow TroubleTrapResolveMenuSequence => hub.FlowOf<TroubleTrapMenuResolveSequence>().Host;
        public MenuFlow TroubleTrapStartSequence => hub.FlowOf<TroubleTrapStartSequence>().Host;
        public MenuFlow TowerTrapResolveSequence => hub.FlowOf<TowerTrapResolveSequence>().Host;
        public MenuFlow TowerTrapResolveMenuSequence => hub.FlowOf<TowerTrapMenuResolveSequence>().Host;
        public MenuFlow TowerTrapStartSequence => hub.FlowOf<TowerTrapStartSequence>().Host;
        public MenuFlow PowerPlayResolveSequence => hub.FlowOf<PowerPlayResolveSequence>().Host;
        public MenuFlow PowerPlayResultSequence => hub.FlowOf<PowerPlayResultSequence>().Host;
        public MenuFlow PowerPlayStartSequence => hub.FlowOf<PowerPlayStartSequence>().Host;

        // Depends on the feature's switch alone; the hub isn't asked.
        public bool WellDoneExtendedPlayPopup => WellDoneFeature.Enabled;
    }
}
