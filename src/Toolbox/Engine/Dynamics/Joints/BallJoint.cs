using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>A ball-and-socket joint: fixes a point and lets the body rotate freely about it.</summary>
public sealed class BallJoint : Joint
{
    private protected override void SetUp(ref JointRules rules) => rules.LeastOffset = rules.MostOffset = JVector.Zero;
}
