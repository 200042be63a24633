using System.Numerics;

namespace Foundation;

/// <summary>Conversions between the scene's vectors and the four floats that tweens work with.</summary>
public static class VectorExtensions
{
    public static Vector3 Divide(this Vector3 a, Vector3 b) => a / b;

    public static Vector3 Multiply(this Vector3 a, Vector3 b) => a * b;

    public static Vector3 WithZ(this Vector3 v, float z) => v with { Z = z };

    public static Vector4 ToFloat4(this Vector3 v) => new(v, 1);

    public static Vector3 ToVector3(this Vector4 v) => v.AsVector3();

    public static Vector4 ToFloat4(this Quaternion q) => q.AsVector4();

    public static Quaternion ToQuaternion(this Vector4 v) => v.AsQuaternion();
}
