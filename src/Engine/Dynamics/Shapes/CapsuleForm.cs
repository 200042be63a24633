using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>A capsule along y; the half length is measured to the centres of its caps.</summary>
readonly struct CapsuleForm(float radius, float halfLength) : IForm
{
    public JVector HalfExtents => new(radius, halfLength + radius, radius);

    public void Support(in JVector direction, float skin, out JVector result)
    {
        result = direction * ((radius + skin) / MathF.Max(direction.Length(), 1e-12f));
        result.Y += MathF.CopySign(halfLength, direction.Y);
    }

    public void Measure(out float volume, out JVector center, out JSymmetricMatrix inertia)
    {
        center = JVector.Zero;
        float r2 = radius * radius;
        float rod = MathF.PI * r2 * 2 * halfLength;
        float ball = 4 / 3f * MathF.PI * r2 * radius;
        volume = rod + ball;
        float along = rod * r2 / 2 + ball * 0.4f * r2;
        float across = rod * (r2 / 4 + halfLength * halfLength / 3)
            + ball * (0.4f * r2 + halfLength * halfLength + 0.75f * halfLength * radius);
        inertia = JSymmetricMatrix.CreateScale(across, along, across);
    }
}
