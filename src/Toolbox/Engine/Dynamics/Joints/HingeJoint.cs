using System.Numerics;
using Engine.Maths;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>Lets the body turn about one axis, within limits and by a motor if wanted.</summary>
public sealed class HingeJoint : Joint
{
    /// <summary>In the object's own space.</summary>
    [Authored] public Vector3 Axis { get; set { if (Set(ref field, value)) NoteChange(); } } = Vector3.UnitX;

    [Authored] public bool HasLimits { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>In degrees from the pose in which the joint began to hold, down to -180.</summary>
    [Authored] public float MinAngle { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>In degrees from the pose in which the joint began to hold, up to 180.</summary>
    [Authored] public float MaxAngle { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public bool HasMotor { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>In degrees a second.</summary>
    [Authored] public float MotorSpeed { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>The strongest torque that the motor may use.</summary>
    [Authored] public float MotorTorque { get; set { if (Set(ref field, value)) NoteChange(); } } = 1e6f;

    /// <summary>In degrees from the pose in which the joint began to hold.</summary>
    public float Angle => Constraint is { } constraint ? constraint.Twist * Angles.ToDegrees : 0;

    private protected override Quaternion AxesTurn => JQuaternion.CreateFromToRotation(JVector.UnitX, Vector3.Normalize(Axis));

    private protected override void SetUp(ref JointRules rules)
    {
        rules.LeastOffset = rules.MostOffset = JVector.Zero;
        rules.LeastTurn.Y = rules.LeastTurn.Z = rules.MostTurn.Y = rules.MostTurn.Z = 0;
        if (HasLimits)
        {
            rules.LeastTurn.X = MinAngle * Angles.ToRadians;
            rules.MostTurn.X = MaxAngle * Angles.ToRadians;
        }

        if (!HasMotor) return;
        rules.MotorSpeed = MotorSpeed * Angles.ToRadians;
        rules.MotorTorque = MotorTorque;
    }
}
