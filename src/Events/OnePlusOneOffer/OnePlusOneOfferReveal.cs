namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The packs that are paid and not yet shown.</summary>
[Flags]
public enum OnePlusOneOfferReveal
{
    None = 0,
    Paid = 1,
    Free = 2,
    All = Paid | Free,
}
