using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>A joint's settings in the form that the solver needs. The first body is the connected one.</summary>
struct JointRules
{
    // From the centre of mass, in the axes of each body.
    public JVector Anchor1, Anchor2;

    /// <summary>How the second body was turned against the first when the joint began to hold.</summary>
    public JQuaternion Pose;

    /// <summary>Draws the anchors together.</summary>
    public Spring Stretch;

    /// <summary>How far that spring lets them part; 0 for no limit.</summary>
    public float MaxStretch;

    /// <summary>Turns the bodies back to their pose.</summary>
    public Spring Drive;

    /// <summary>How many times lighter each body counts in the joint.</summary>
    public float MassScale1, MassScale2;

    /// <summary>A damped spring; without stiffness it is rigid.</summary>
    public record struct Spring(float Stiffness, float Damping);
}
