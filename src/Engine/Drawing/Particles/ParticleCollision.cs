using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Lets particles bounce off colliders. Each casts a ray every frame, so this is for dozens, not thousands.</summary>
public sealed class ParticleCollision
{
    [Authored] public LayerMask Layers { get; set; } = Objects.Layers.All;

    /// <summary>The part of the speed towards the surface that comes back.</summary>
    [Authored] public MinMaxCurve Bounce { get; set; } = 0.5f;

    /// <summary>The part of the speed along the surface that is lost.</summary>
    [Authored] public MinMaxCurve Friction { get; set; } = 0.2f;

    /// <summary>The part of its life that a hit costs; 1 ends it.</summary>
    [Authored] public MinMaxCurve LifetimeLoss { get; set; } = 0;

    /// <summary>Particles end if a hit leaves them slower.</summary>
    [Authored] public float MinSpeed { get; set; }

    /// <summary>How far a particle stays off the surface, in its own half sizes.</summary>
    [Authored] public float Radius { get; set; } = 1;
}
