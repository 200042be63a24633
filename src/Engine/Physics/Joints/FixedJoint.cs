using Jitter2.LinearMath;

namespace Engine.Physics;

/// <summary>Holds the two bodies together as they stand when the joint begins to hold.</summary>
public sealed class FixedJoint : Joint
{
    private protected override void SetUp(ref JointRules rules)
    {
        rules.LeastOffset = rules.MostOffset = JVector.Zero;
        rules.LeastTurn = rules.MostTurn = JVector.Zero;
    }
}
