namespace Core.LiveOps.Journey;

/// <summary>What a rung gives. The numbers are those of the remote document.</summary>
public enum JourneyRewardKind
{
    /// <summary>Coins, boosters and the like.</summary>
    Regular = 0,

    /// <summary>A background for the menu.</summary>
    Meta = 1,
}
