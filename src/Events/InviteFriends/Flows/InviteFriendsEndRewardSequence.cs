using Core.Economy;

namespace Core.LiveOps.InviteFriends;

/// <summary>Reveals what the claimed steps have paid.</summary>
public sealed class InviteFriendsEndRewardSequence : EndRewardSequence<InviteFriendsService>
{
    protected override ResultsSlot Results => Hub.InviteFriendsResults;

    protected override FeatureScreen Screen => Hub.InviteFriendsUI;

    protected override bool AreAlreadyPaid => true;

    public override void CollectAllSequenceRewards() => Feature.ConsumeReveal();

    protected override bool IsDue() => Feature.HasPendingReveal;

    protected override IReadOnlyList<Reward> PaidRewards => Feature.GetPendingRevealRewards();

    protected override void OnFinished() => Feature.ConsumeReveal();
}
