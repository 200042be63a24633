namespace Core.Gameplay;

/// <summary>What the player received and paid to continue a level.</summary>
public readonly record struct PlayOnGrant
{
    public PlayOnPayment Payment { get; init; }

    public int PaidCoinAmount { get; init; }

    public int MovesGranted { get; init; }

    public long CoinBalanceAfter { get; init; }

    public int? RewardedUsesLeftAfter { get; init; }

    public string? GrantId { get; init; }

    public string? PurchaseGuid { get; init; }

    public string? ProductId { get; init; }
}

/// <summary>How the player paid to continue.</summary>
public enum PlayOnPayment
{
    Coins = 0,
    Ad = 1,
    Iap = 2,
}
