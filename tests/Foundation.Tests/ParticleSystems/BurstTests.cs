using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;
using Foundation.ParticleSystems;

namespace Foundation.Tests.ParticleSystems;

public class BurstTests : RuntimeTest
{
    [Theory]
    [InlineData(12, 12)]
    [InlineData(2.5f, 3)]
    [InlineData(300, 128)]
    [InlineData(-4, 0)]
    [InlineData(float.PositiveInfinity, 0)]
    public void A_burst_sends_what_the_effect_asks_for_within_reason(float asked, int sent)
    {
        var system = Create(asked, seed: 0);
        system.BurstAt(Vector3.Zero);
        Assert.Equal(sent, system.ParticleCount);
    }

    [Fact]
    public void Bursts_of_an_effect_with_a_seed_repeat_themselves()
    {
        Bounds Burst(int seed)
        {
            var system = Create(20, seed: 100);
            system.BurstAt(new Vector3(3, 0, 0), seed: seed);
            return system.Bounds;
        }

        Assert.Equal(Burst(5), Burst(5));
        Assert.NotEqual(Burst(5), Burst(50));
        Assert.Equal(Burst(-1), Burst(0));
    }

    static ParticleSystem Create(float count, int seed)
    {
        var system = new SceneObject("Effect").Add<ParticleSystem>();
        system.Effect = new ParticleEffect { Seed = seed, Shape = new ParticleShape { Kind = ParticleShapeKind.Sphere } };
        system.Effect.Emission.Bursts.Add(new ParticleBurst { Count = count });
        return system;
    }
}
