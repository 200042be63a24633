namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>Why no show can start now.</summary>
public enum OnePlusOneOfferStartBlock
{
    None,
    NoWindow,
    TooLate,
    WindowExhausted,
    NotBought,
    CoolingDown,
}
