namespace Core.Gameplay;

/// <summary>The document of a player's level.</summary>
/// <param name="Index">In the collection, from 1.</param>
/// <param name="LoopIndex">How often the player has been through the collection before.</param>
/// <param name="IsLoopCollection">The collection is the one that is played over and over after the last level.</param>
public readonly record struct LevelResolution(string Collection, int Index, int LoopIndex, bool IsLoopCollection);
