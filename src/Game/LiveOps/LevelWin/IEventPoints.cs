using Engine.Drawing;

namespace Core.LiveOps;

/// <summary>The service of an event in which a win earns points, and a hard level more of them.</summary>
public interface IEventPoints
{
    Sprite PointsIcon { get; }

    /// <summary>0 while the event isn't running.</summary>
    int PointsAtStakeFor(LevelDifficulty difficulty);
}
