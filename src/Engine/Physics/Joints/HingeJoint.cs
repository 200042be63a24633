using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

/// <summary>Lets the body turn about one axis, within limits and by a motor if wanted.</summary>
public sealed class HingeJoint : Joint
{
    /// <summary>In the object's own space.</summary>
    [Authored]
    public Vector3 Axis { get; set; } = Vector3.UnitX;

    [Authored]
    public bool HasLimits { get; set; }

    /// <summary>In degrees from the pose in which the joint began to hold.</summary>
    [Authored]
    public float MinAngle { get; set; }

    [Authored]
    public float MaxAngle { get; set; }

    [Authored]
    public bool HasMotor { get; set; }

    /// <summary>In degrees a second.</summary>
    [Authored]
    public float MotorSpeed { get; set; }

    /// <summary>The strongest torque that the motor may use.</summary>
    [Authored]
    public float MotorTorque { get; set; } = float.PositiveInfinity;

    /// <summary>In degrees from the pose in which the joint began to hold.</summary>
    public float Angle => throw new NotImplementedException();
}
