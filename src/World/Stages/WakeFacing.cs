namespace Core.Gameplay;

/// <summary>Which way a boat's wake runs.</summary>
public enum WakeFacing
{
    Travel = 0,
    AgainstTravel = 1,
}
