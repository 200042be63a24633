using Core.Gameplay;

namespace Levels;

/// <summary>A level as read from a sketch.</summary>
sealed class LevelSketch(string name)
{
    public string Name { get; } = name;

    public LevelData Data { get; } = new() { Entities = [] };
}
