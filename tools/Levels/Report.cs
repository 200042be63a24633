namespace Levels;

/// <summary>What a worker found out about a level.</summary>
/// <param name="Text">To be printed, unless it is empty.</param>
/// <param name="Won">Per cent of the good player's plays.</param>
sealed record Report(
    int Number, string Text, bool IsFault = false, int Balls = 0, int Won = 0, List<BoosterTrial.Outcome>? Boosters = null);
