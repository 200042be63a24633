using Engine.Drawing;

namespace Core.UI;

/// <summary>A burst of particles some seconds after the start of a flight.</summary>
public sealed class DelayedVfx
{
    [Authored] public ParticleSystem System { get; set; } = null!;

    [Authored] public float Delay { get; set; }
}
