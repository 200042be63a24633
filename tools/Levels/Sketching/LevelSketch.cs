using Core.Gameplay;

namespace Levels;

/// <summary>A level as read from a sketch.</summary>
/// <param name="Line">Of its "level" line in the file, from 0.</param>
sealed record LevelSketch(int Number, string Name, string File, int Line)
{
    public LevelData Data { get; } = new() { MoveCount = 20 };
}
