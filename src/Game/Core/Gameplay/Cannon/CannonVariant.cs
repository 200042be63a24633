namespace Core.Gameplay;

/// <summary>The cannon's models.</summary>
public enum CannonVariant
{
    Normal = 0,
    Big = 1,

    /// <summary>For free shots.</summary>
    Infinity = 2,

    /// <summary>Launches a rocket.</summary>
    Piercing = 3,

    None = 4,
}
