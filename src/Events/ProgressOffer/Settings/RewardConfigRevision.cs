namespace Core.LiveOps.ProgressOffer;

/// <summary>One edition of the authored tracks. Old ones stay listed for the saves that began with them.</summary>
public sealed class RewardConfigRevision
{
    [Authored] public ProgressOfferRewardConfig? NonPayer { get; set; }

    [Authored] public ProgressOfferRewardConfig? Payer { get; set; }
}
