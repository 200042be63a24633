using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>A cylinder along y.</summary>
readonly struct CylinderForm(float radius, float halfHeight) : IForm
{
    public JVector HalfExtents => new(radius, halfHeight, radius);

    public void Support(in JVector direction, float skin, out JVector result)
    {
        float sideways = MathF.Sqrt(direction.X * direction.X + direction.Z * direction.Z);
        bool isUpright = MathF.Abs(direction.Y) >= sideways;
        float scale = sideways > 0 ? (isUpright ? radius : radius + skin) / sideways : 0;
        result.X = direction.X * scale;
        result.Y = MathF.CopySign(isUpright ? halfHeight + skin : halfHeight, direction.Y);
        result.Z = direction.Z * scale;
    }

    public void Measure(out float volume, out JVector center, out JSymmetricMatrix inertia)
    {
        center = JVector.Zero;
        float r2 = radius * radius;
        volume = MathF.PI * r2 * 2 * halfHeight;
        float across = volume * (r2 / 4 + halfHeight * halfHeight / 3);
        inertia = JSymmetricMatrix.CreateScale(across, volume * r2 / 2, across);
    }
}
