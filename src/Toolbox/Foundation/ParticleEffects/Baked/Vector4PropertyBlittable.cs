using System.Numerics;
using Engine.Drawing;

namespace Foundation.ParticleEffects;

/// <summary><see cref="ParticleNumbers"/> whose curves are tables. Null gives four zeros.</summary>
public readonly struct Vector4PropertyBlittable(ParticleNumbers? numbers)
{
    readonly FloatPropertyBlittable m_x = new(numbers?.X), m_y = new(numbers?.Y), m_z = new(numbers?.Z), m_w = new(numbers?.W);
    readonly ColorPropertyBlittable? m_color = numbers?.Color is { } color ? new ColorPropertyBlittable(color) : null;

    public Vector4 Evaluate(float time, float lerpFactor) => m_color?.Evaluate(time, lerpFactor).ToVector4() ?? new Vector4(
        m_x.Evaluate(time, lerpFactor), m_y.Evaluate(time, lerpFactor), m_z.Evaluate(time, lerpFactor),
        m_w.Evaluate(time, lerpFactor));
}
