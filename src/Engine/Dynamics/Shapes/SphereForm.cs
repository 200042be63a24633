using Jitter2.LinearMath;

namespace Engine.Dynamics;

readonly struct SphereForm(float radius) : IForm
{
    public JVector HalfExtents => new(radius);

    public void Support(in JVector direction, float skin, out JVector result) =>
        result = direction * ((radius + skin) / MathF.Max(direction.Length(), 1e-12f));

    public void Measure(out float volume, out JVector center, out JSymmetricMatrix inertia)
    {
        center = JVector.Zero;
        volume = 4 / 3f * MathF.PI * radius * radius * radius;
        inertia = JSymmetricMatrix.Identity * (0.4f * volume * radius * radius);
    }
}
