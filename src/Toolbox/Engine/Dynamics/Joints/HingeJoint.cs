using System.Numerics;
using Engine.Maths;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>Lets the body turn about one axis, within limits and by a motor if wanted.</summary>
public sealed class HingeJoint : Joint
{
    Vector3 m_axis = Vector3.UnitX;
    bool m_hasLimits;
    float m_minAngle;
    float m_maxAngle;
    bool m_hasMotor;
    float m_motorSpeed;
    float m_motorTorque = 1e6f;

    /// <summary>In the object's own space.</summary>
    [Authored]
    public Vector3 Axis { get => m_axis; set => Set(ref m_axis, value); }

    [Authored]
    public bool HasLimits { get => m_hasLimits; set => Set(ref m_hasLimits, value); }

    /// <summary>In degrees from the pose in which the joint began to hold, down to -180.</summary>
    [Authored]
    public float MinAngle { get => m_minAngle; set => Set(ref m_minAngle, value); }

    /// <summary>In degrees from the pose in which the joint began to hold, up to 180.</summary>
    [Authored]
    public float MaxAngle { get => m_maxAngle; set => Set(ref m_maxAngle, value); }

    [Authored]
    public bool HasMotor { get => m_hasMotor; set => Set(ref m_hasMotor, value); }

    /// <summary>In degrees a second.</summary>
    [Authored]
    public float MotorSpeed { get => m_motorSpeed; set => Set(ref m_motorSpeed, value); }

    /// <summary>The strongest torque that the motor may use.</summary>
    [Authored]
    public float MotorTorque { get => m_motorTorque; set => Set(ref m_motorTorque, value); }

    /// <summary>In degrees from the pose in which the joint began to hold.</summary>
    public float Angle => Constraint is { } constraint ? constraint.Twist * Angles.ToDegrees : 0;

    private protected override Quaternion AxesTurn => JQuaternion.CreateFromToRotation(JVector.UnitX, Vector3.Normalize(m_axis));

    private protected override void SetUp(ref JointRules rules)
    {
        rules.LeastOffset = rules.MostOffset = JVector.Zero;
        rules.LeastTurn.Y = rules.LeastTurn.Z = rules.MostTurn.Y = rules.MostTurn.Z = 0;
        if (m_hasLimits)
        {
            rules.LeastTurn.X = m_minAngle * Angles.ToRadians;
            rules.MostTurn.X = m_maxAngle * Angles.ToRadians;
        }

        if (!m_hasMotor) return;
        rules.MotorSpeed = m_motorSpeed * Angles.ToRadians;
        rules.MotorTorque = m_motorTorque;
    }
}
