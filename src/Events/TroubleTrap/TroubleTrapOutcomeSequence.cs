using Core.Analytics;
using Core.LiveOps.Traps;
using Core.UI;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The crossing's two flows that show a run; they differ in when they are due.</summary>
public abstract class TroubleTrapOutcomeSequence : TrapResolveSequence<TroubleTrapEventController, TroubleTrapStartSequence>
{
    public override IReadOnlyList<ScreenSlot> Opens => [Hub.TroubleTrapUI, Results];

    protected override ResultsSlot Results => Hub.TroubleTrapResults;
    protected override int? OwedCoins => Feature.IsWon && Feature.NeedsResolve ? Feature.RewardAmount : null;

    protected override FeatureScreen OpenScreen()
    {
        Feature.IsOutcomeFlowRunning = true;
        Hub.ShowTroubleTrapUI(TroubleTrapScreen.OpenMode.Sequence, OpenCause.Auto);
        return Hub.TroubleTrapUI;
    }

    protected override bool Pay() => Feature.GrantReward();

    protected override void OnFinished() => Feature.IsOutcomeFlowRunning = false;
}
