using Core.Economy;
using Core.UI;
using static Core.LiveOps.BrumoLeague.BrumoLeagueResultStage;

namespace Core.LiveOps.BrumoLeague;

/// <summary>Hands over the prize, announces the new tier, and leads into the next week.</summary>
public sealed class BrumoLeagueEndRewardSequence() : BrumoLeagueSequence("EndReward"), IMenuLoopUncounted
{
    public override IReadOnlyList<ScreenSlot> Opens => [Hub.BrumoLeagueRewardsUI, Hub.BrumoLeagueFinishUI];

    public static bool OwnsStage(BrumoLeagueResultStage stage) => stage is RewardsPopup or FinishPopup or NewLeagueScreen;

    public static void TryEnqueueForced() => MenuFlows.Enqueue<BrumoLeagueEndRewardSequence>(isForced: true);

    protected override bool IsDue() => MayShowResult && OwnsStage(Feature.ResultStage);

    protected override async Promise RunAsync()
    {
        await ShowStageAsync(RewardsPopup, Hub.BrumoLeagueRewardsUI, "rewards", Feature.AcknowledgeRewardsPopup);
        await ShowStageAsync(FinishPopup, Hub.BrumoLeagueFinishUI, "finish", Feature.AcknowledgeFinishPopup);
        Feature.AcknowledgeNewLeagueScreen();
        InviteToNext<BrumoLeagueWeekStartSequence>();
    }

    /// <param name="acknowledge">Called with whether the claim is automatic, as when the popup closes without a tap.</param>
    static async Promise ShowStageAsync(
        BrumoLeagueResultStage stage, ResultsSlot popup, string screen, Func<bool, BrumoLeagueRewards.Payout> acknowledge)
    {
        if (Feature.ResultStage != stage) return;

        var rewards = Reward.Aggregate(Feature.PendingRewards);
        popup.Show(rewards, Claim, onClosed: null, screen);
        await WaitWhileShownAsync(popup);
        acknowledge(true);

        void Claim()
        {
            acknowledge(false);
            Feature.NotifyResultsClosed();
        }
    }
}
