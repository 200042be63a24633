namespace Core.Shop.Data;

/// <summary>The colour of a bundle's card.</summary>
public enum SpecialOfferColor
{
    Yellow = 0,
    Red = 1,
    Blue = 2,
}
