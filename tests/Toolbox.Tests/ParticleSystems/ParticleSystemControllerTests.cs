/*
 * Checks that ParticleSystemController scales the authored emission rate and keeps its changes out
 * of the effect that was assigned.
 */
using Engine.Drawing;
using Foundation.ParticleSystems;

namespace Toolbox.Tests.ParticleSystems;

public class ParticleSystemControllerTests : RuntimeTest
{
    [Fact]
    public void The_emission_is_scaled_from_what_was_authored_without_changing_others()
    {
        var effect = new ParticleEffect { Loop = true };
        effect.Emission.RateFactor = 2;
        var system = new SceneObject("Steam").Add<ParticleSystem>();
        system.Effect = effect;
        var controller = system.Owner.Add<ParticleSystemController>();
        controller.Systems = [system];

        controller.SetEmissionMultiplier(3);
        // A multiplier replaces the one before: 2 * 0.5 = 1, not 2 * 3 * 0.5 = 3.
        controller.SetEmissionMultiplier(0.5f);
        Assert.Equal(1, system.Effect.Emission.RateFactor);
        Assert.True(system.IsPlaying);

        controller.Pause();
        // Pausing the controller turns emission off in the system's own effect, while the system
        // itself plays on.
        Assert.True(system.IsPlaying && !controller.IsPlaying && !system.Effect.Emission.Enabled);
        Assert.True(effect.Emission is { RateFactor: 2, Enabled: true });
    }
}
