namespace Core.LiveOps;

/// <summary>What a feature's button in the menu shows.</summary>
public enum MenuButtonFace
{
    /// <summary>Nothing, and it takes no room in its column.</summary>
    Hidden,

    /// <summary>The level at which the feature opens.</summary>
    Locked,

    /// <summary>A running round, with its countdown.</summary>
    Active,

    /// <summary>The round is over, and something waits for the player.</summary>
    Result,
}
