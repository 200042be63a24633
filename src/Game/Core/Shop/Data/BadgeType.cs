namespace Core.Shop.Data;

/// <summary>The promotional label on a card's corner.</summary>
public enum BadgeType
{
    None = 0,
    Popular = 1,
    BestValue = 2,
}
