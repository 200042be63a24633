using System.Numerics;

namespace Engine.Maths;

/// <summary>Angles in degrees and rotations; Euler angles turn about z, then x, then y.</summary>
public static class Angles
{
    public const float ToRadians = MathF.PI / 180;
    public const float ToDegrees = 180 / MathF.PI;

    public static Quaternion FromEuler(float x, float y, float z) =>
        Quaternion.CreateFromYawPitchRoll(y * ToRadians, x * ToRadians, z * ToRadians);

    public static Quaternion FromEuler(Vector3 degrees) => FromEuler(degrees.X, degrees.Y, degrees.Z);

    /// <summary>Each angle from 0 to 360.</summary>
    public static Vector3 ToEuler(Quaternion q)
    {
        float sinX = 2 * (q.W * q.X - q.Y * q.Z);
        float x, y, z;
        if (MathF.Abs(sinX) > 0.99999f)
        {
            // Gimbal lock: looking straight up or down, only the sum of the other two angles is defined.
            x = MathF.CopySign(90, sinX);
            y = 2 * MathF.Atan2(q.Y, q.W) * ToDegrees;
            z = 0;
        }
        else
        {
            x = MathF.Asin(sinX) * ToDegrees;
            y = MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y)) * ToDegrees;
            z = MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z)) * ToDegrees;
        }

        return new Vector3(Positive(x), Positive(y), Positive(z));
    }

    /// <summary>The rotation whose z axis points along a direction and whose y axis is as near to up as can be.</summary>
    public static Quaternion LookRotation(Vector3 forward, Vector3 up)
    {
        if (forward.LengthSquared() < 1e-12f) return Quaternion.Identity;
        var z = Vector3.Normalize(forward);
        var x = Vector3.Cross(up, z);
        if (x.LengthSquared() < 1e-12f) x = Vector3.Cross(MathF.Abs(z.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitZ, z);
        x = Vector3.Normalize(x);
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            x.X, x.Y, x.Z, 0,
            y.X, y.Y, y.Z, 0,
            z.X, z.Y, z.Z, 0,
            0, 0, 0, 1));
    }

    /// <summary>The shortest turn from one direction to another; both of length 1.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        float cosine = Vector3.Dot(from, to);
        if (cosine > -0.999999f) return Quaternion.Normalize(new Quaternion(Vector3.Cross(from, to), 1 + cosine));
        var axis = Vector3.Cross(from, MathF.Abs(from.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY);
        return new Quaternion(Vector3.Normalize(axis), 0);
    }

    /// <summary>How far one rotation is turned from another, from 0 to 180 degrees.</summary>
    public static float Between(Quaternion a, Quaternion b) =>
        2 * MathF.Acos(MathF.Min(MathF.Abs(Quaternion.Dot(a, b)), 1)) * ToDegrees;

    /// <summary>An angle moved into 0 to 360.</summary>
    public static float Positive(float degrees)
    {
        float angle = degrees % 360;
        return angle < 0 ? angle + 360 : angle;
    }

    /// <summary>The shortest turn from one angle to another, from -180 to 180.</summary>
    public static float Difference(float from, float to)
    {
        float turn = Positive(to - from);
        return turn > 180 ? turn - 360 : turn;
    }
}
