using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>Locks two bodies together in the pose that they have when the joint is connected.</summary>
public sealed class FixedJoint : Joint
{
    private protected override void SetUp(ref JointRules rules)
    {
        rules.LeastOffset = rules.MostOffset = JVector.Zero;
        rules.LeastTurn = rules.MostTurn = JVector.Zero;
    }
}
