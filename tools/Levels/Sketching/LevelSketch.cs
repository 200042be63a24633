using Core.Gameplay;

namespace Levels;

/// <summary>A level as read from a sketch.</summary>
/// <param name="Line">The zero-based index of its "level" line in the file.</param>
sealed record LevelSketch(int Number, string Name, string File, int Line)
{
    public LevelData Data { get; } = new() { MoveCount = 20 };

    /// <summary>The level whose place it takes when the levels repeat; 0 if it is played in its own place.</summary>
    public int Replaces { get; init; }
}
