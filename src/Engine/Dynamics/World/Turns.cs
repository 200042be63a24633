using Jitter2.LinearMath;

namespace Engine.Dynamics;

static class Turns
{
    /// <summary>The rotation vector (axis times angle in radians) along the shorter arc. Exact for small angles too.</summary>
    public static JVector ToVector(this in JQuaternion rotation)
    {
        var axis = new JVector(rotation.X, rotation.Y, rotation.Z);
        float sine = axis.Length();
        if (sine < 1e-9f) return JVector.Zero;
        float angle = 2 * MathF.Atan2(sine, MathF.Abs(rotation.W));
        return axis * (MathF.CopySign(angle, rotation.W) / sine);
    }
}
