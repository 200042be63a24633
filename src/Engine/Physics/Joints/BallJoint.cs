using Jitter2.LinearMath;

namespace Engine.Physics;

/// <summary>Holds a point and lets the body turn about it freely.</summary>
public sealed class BallJoint : Joint
{
    private protected override void SetUp(ref JointRules rules) => rules.LeastOffset = rules.MostOffset = JVector.Zero;
}
