using Core.UI;

namespace Core.LiveOps.WelcomeBack;

/// <summary>Hands the comeback gift over.</summary>
public sealed class WelcomeBackRewardSequence : BlockSequence, IMenuLoopUncounted
{
    public override string Name => nameof(WelcomeBackRewardSequence);

    public override IReadOnlyList<ScreenSlot> Opens => [UIController.Instance!.WelcomeBackResults];

    public override bool WillExecuteBlockAction() => true;

    public override bool CanExecuteSequence() =>
        WelcomeBackService.Instance.HasPendingReward
        && UIController.Instance != null && !UIController.Instance.WelcomeBackResults.IsShown;

    public override async Promise ExecuteSequenceAsync()
    {
        using var unblocked = UIInputBlocker.Instance.SaveAndReset();
        var (service, results) = (WelcomeBackService.Instance, UIController.Instance!.WelcomeBackResults);
        var rewards = service.GetPendingRewards();
        results.Show(rewards, () => service.ClaimPendingReward(rewards), onClosed: null);
        while (results.IsShown) await Promise.YieldBeforeLateUpdate();
    }
}
