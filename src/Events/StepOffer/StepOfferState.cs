namespace Core.LiveOps.StepOffer;

/// <summary>The one offer on record. Times are Unix milliseconds.</summary>
public sealed class StepOfferState : PresentedRoundState
{
    /// <summary>0 in old saves.</summary>
    public long WindowStartMs;

    public StepOfferVariant Variant;

    /// <summary>The authored ladder that an old save without <see cref="Steps"/> was running.</summary>
    public int ConfigVersion;

    public List<StepOfferStepSnapshot>? Steps;
    public int ContentVersion;

    /// <summary>The number of claimed steps, and so the index of the current one.</summary>
    public int Progress;

    public bool ExpiredEventSent;

    /// <summary>Steps that earlier builds have paid ahead of their claim.</summary>
    public List<int> PreGrantedSteps = [];

    public List<string?> StepGrantIds = [];

    /// <summary>The id of the last purchase that paid a step.</summary>
    public string? PurchaseGuid;
}
