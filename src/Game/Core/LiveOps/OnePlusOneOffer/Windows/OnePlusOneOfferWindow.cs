namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The sale window that is open or, between two, the next one.</summary>
/// <param name="Variant">Its sale day, from 0.</param>
public readonly record struct OnePlusOneOfferWindow(bool Active, int Variant, long StartMs, long EndMs, long NextStartMs)
{
    public static OnePlusOneOfferWindow None => new(false, -1, 0, 0, 0);

    public bool HasWindow => Variant >= 0;
}
