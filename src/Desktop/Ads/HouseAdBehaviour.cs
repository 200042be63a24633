namespace Desktop.Ads;

/// <summary>What the <see cref="HouseAdNetwork"/> does with a request. All but the first are for trying the game out.</summary>
public enum HouseAdBehaviour
{
    Plays,

    /// <summary>Nothing is seen, and the reward is earned.</summary>
    EndsAtOnce,

    NoFill,

    /// <summary>Ads load, but can't be displayed.</summary>
    Fails,

    /// <summary>Ads load, but a show never gets an answer.</summary>
    Hangs,
}
