namespace Core.LiveOps.StepOffer;

/// <summary>An authored ladder, lowest step first. It runs while no remote document has one.</summary>
public sealed class StepOfferLadderConfig : DataAsset
{
    [Authored] public List<StepOfferStepConfig> Steps { get; set; } = [];

    public StepOfferBundleDto Document => field ??= new() { Steps = Steps.Count > 0 ? StepOfferStepDto.FromLadder(Steps) : null };
}
