namespace Core.Gameplay;

/// <summary>What the offer to continue showed.</summary>
public readonly record struct PlayOnOffer
{
    public PlayOnSurface Surface { get; init; }

    /// <summary>The events that the player would lose; for <see cref="PlayOnSurface.EventWarning"/> only.</summary>
    public IReadOnlyList<string?>? WarningEvents { get; init; }

    public int? CoinPrice { get; init; }

    public int? MovesOffered { get; init; }

    public long CoinBalance { get; init; }

    public bool RewardedOffered { get; init; }

    public int? RewardedUsesLeft { get; init; }

    public int? RewardedMovesOffered { get; init; }

    public bool IapOfferShown { get; init; }

    public string? IapProductId { get; init; }

    public int? IapMovesOffered { get; init; }
}

/// <summary>The screen that offers to continue.</summary>
public enum PlayOnSurface
{
    AddMoves = 0,
    EventWarning = 1,
}
