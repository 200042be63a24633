using Core.Economy;

namespace Core.LiveOps.DartNight;

/// <summary>Hands over what a night that is over still owes, if anything, and leads on to the next night.</summary>
public sealed class DartNightEndRewardSequence : EndRewardSequence<DartNightService>
{
    protected override ResultsSlot Results => Hub.DartNightResults;

    protected override string Detail => DartNightService.ResultsKindRankReward;

    protected override bool IsDue() => Feature.HasUnseenResults;

    protected override IReadOnlyList<Reward> TakeRewards()
    {
        Hub.DartNightUI.Close();
        Feature.BeginResultsClaim();
        return Feature.GetEndRewards();
    }

    protected override void OnClaim() => Feature.ClaimEndReward();

    protected override void OnFinished()
    {
        Feature.EndResultsClaim();
        InviteToNext<DartNightAutoShowAtStartSequence>();
    }
}
