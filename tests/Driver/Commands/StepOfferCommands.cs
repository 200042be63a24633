using Core;
using Core.Economy;
using Core.LiveOps.StepOffer;

namespace Driver;

/// <summary>The step offer as scripts see it.</summary>
static class StepOfferCommands
{
    [Command("steps results", "shows the first step's rewards in the step offer's results popup, without paying them")]
    static void Results(Session session) =>
        UIController.Instance!.StepOfferResults.Show(Reward.ToRewards(StepOfferService.Instance.GetStepRewards(0)), null, null);

    [Topic("steps", "claimed, runs", OnRequest = true)]
    static object Steps() =>
        new { Claimed = StepOfferService.Instance.GetEffectiveProgress(), Runs = StepOfferService.Instance.HasActiveEvent };
}
