namespace Core.Analytics.Offers;

/// <summary>Where one of the shop's offers is shown. The default value stands for nowhere.</summary>
public readonly struct OfferSurfaceInfo(OfferContext context, int? slotIndex, int optionsCount)
{
    public OfferContext Context { get; } = context;

    public int? SlotIndex { get; } = slotIndex;

    public int OptionsCount { get; } = optionsCount;

    public bool IsSet { get; } = true;
}
