using Core.Economy;

namespace Core.LiveOps.PowerPlay;

/// <summary>Pays the prize of a won session and shows it.</summary>
public sealed class PowerPlayResultSequence : EndRewardSequence<PowerPlayEventController>
{
    protected override ResultsSlot Results => Hub.PowerPlayResults;
    protected override bool AreAlreadyPaid => true;
    protected override string Detail => PowerPlayEventController.RankReward;

    protected override bool IsDue() => Feature.IsUnlocked && Feature.NeedsResultPresentation && !Feature.NeedsResolve;

    protected override IReadOnlyList<Reward> TakeRewards()
    {
        Feature.IsPresenting = true;
        return Feature.GrantWinReward();
    }

    protected override void OnFinished()
    {
        Feature.IsPresenting = false;
        PowerPlayStartSequence.TryEnqueueStartPopup();
    }
}
