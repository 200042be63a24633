namespace Core.Shop.Data;

/// <summary>The picture of a bundle's coins.</summary>
public enum GoldIconTypes
{
    Coins = 0,
    Sack = 1,
    Vault = 2,
}
