using Jitter2.LinearMath;

namespace Engine.Physics;

static class Turns
{
    /// <summary>A rotation's axis, as long as its angle in radians, the short way round. Exact for small turns, too.</summary>
    public static JVector ToVector(this in JQuaternion rotation)
    {
        var axis = new JVector(rotation.X, rotation.Y, rotation.Z);
        float sine = axis.Length();
        if (sine < 1e-9f) return JVector.Zero;
        float angle = 2 * MathF.Atan2(sine, MathF.Abs(rotation.W));
        return axis * (MathF.CopySign(angle, rotation.W) / sine);
    }
}
