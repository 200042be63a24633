using Jitter2.LinearMath;

namespace Engine.Dynamics;

readonly struct BoxForm(JVector halfExtents) : IForm
{
    public JVector HalfExtents => halfExtents;

    public void Support(in JVector direction, float skin, out JVector result)
    {
        result.X = MathF.CopySign(halfExtents.X, direction.X);
        result.Y = MathF.CopySign(halfExtents.Y, direction.Y);
        result.Z = MathF.CopySign(halfExtents.Z, direction.Z);
        AddSkin(direction, skin, ref result);
    }

    /// <summary>Pushes out the face that looks most in the direction.</summary>
    public static void AddSkin(in JVector direction, float skin, ref JVector result)
    {
        float x = MathF.Abs(direction.X), y = MathF.Abs(direction.Y), z = MathF.Abs(direction.Z);
        if (y >= x && y >= z) result.Y += MathF.CopySign(skin, direction.Y);
        else if (x >= z) result.X += MathF.CopySign(skin, direction.X);
        else result.Z += MathF.CopySign(skin, direction.Z);
    }

    public void Measure(out float volume, out JVector center, out JSymmetricMatrix inertia)
    {
        center = JVector.Zero;
        var (x, y, z) = (halfExtents.X * halfExtents.X, halfExtents.Y * halfExtents.Y, halfExtents.Z * halfExtents.Z);
        volume = 8 * halfExtents.X * halfExtents.Y * halfExtents.Z;
        inertia = JSymmetricMatrix.CreateScale(y + z, x + z, x + y) * (volume / 3);
    }
}
