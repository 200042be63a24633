using Engine.Objects;

namespace Engine.Drawing;

/// <summary>While on, all particles of some systems fly to its object and end there, as sparks that run into a counter.</summary>
public sealed class ParticleAttractor : Component
{
    [Authored] public List<ParticleSystem> Systems { get; set; } = [];

    /// <summary>The longest that a particle is on its way. Those with less time to live are there sooner.</summary>
    [Authored] public float Seconds { get; set; } = 0.5f;

    public override void OnLateUpdate()
    {
        foreach (var system in Systems)
        {
            if (system != null) system.PullTo(Owner.Position, Seconds);
        }
    }
}
