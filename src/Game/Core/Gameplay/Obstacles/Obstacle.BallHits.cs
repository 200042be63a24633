using Engine.Physics;

namespace Core.Gameplay;

/// <summary>What only a ball does to a toy.</summary>
public partial class Obstacle
{
    /// <summary>How much harder the ball hits than its speed says.</summary>
    float TakeBallBoost(in Contact contact) => 1;

    /// <summary>A ball that has hit nothing else yet shatters a toy that is in the air.</summary>
    bool IsShotInMidair(in Impact impact) => false;
}
