namespace Levels;

/// <summary>What a worker found out about a level.</summary>
/// <param name="Text">To be printed, unless it is empty.</param>
/// <param name="Won">The percentage of the good player's plays that were won.</param>
/// <param name="Random">The same for one who taps any toy.</param>
sealed record Report(
    int Number, string Text, bool IsFault = false, int Balls = 0, int Won = 0, int Random = 0,
    List<BoosterTrial.Outcome>? Boosters = null);
