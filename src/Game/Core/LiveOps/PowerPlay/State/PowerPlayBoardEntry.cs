namespace Core.LiveOps.PowerPlay;

/// <summary>One line of the board. Ranks begin at 1.</summary>
public readonly record struct PowerPlayBoardEntry(string? Name, int Score, bool IsPlayer, int Rank, int IconIndex);
