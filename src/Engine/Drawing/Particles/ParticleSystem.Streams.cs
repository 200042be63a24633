using System.Numerics;

namespace Engine.Drawing;

/// <summary>Per-particle data for custom shaders.</summary>
public sealed partial class ParticleSystem
{
    const uint VaryRandom = 200;

    QuadExtras ExtrasOf(in Particle particle, ParticleEffect effect)
    {
        if (effect.Streams.Length == 0)
        {
            return new QuadExtras(
                NumbersOf(effect.Custom1, particle, VaryCustom1), NumbersOf(effect.Custom2, particle, VaryCustom2),
                new Vector4(particle.Way, particle.Life));
        }

        // Each stream writes four numbers, and the next overwrites those that it didn't need.
        Span<float> numbers = stackalloc float[QuadExtras.Width + 4];
        int count = 0;
        foreach (var stream in effect.Streams)
        {
            if (count >= QuadExtras.Width) break;
            StreamOf(stream, particle, effect).CopyTo(numbers[count..]);
            count += stream.Width();
        }

        return new QuadExtras(new Vector4(numbers), new Vector4(numbers[4..]), new Vector4(numbers[8..]));
    }

    Vector4 StreamOf(ParticleStream stream, in Particle particle, ParticleEffect effect) => stream switch
    {
        ParticleStream.Custom1 => NumbersOf(effect.Custom1, particle, VaryCustom1),
        ParticleStream.Custom2 => NumbersOf(effect.Custom2, particle, VaryCustom2),
        ParticleStream.Random => new Vector4(
            particle.Vary(VaryRandom), particle.Vary(VaryRandom + 1), particle.Vary(VaryRandom + 2), particle.Vary(VaryRandom + 3)),
        ParticleStream.Uv2 => UvOf(particle, effect.Look, UvChannels.Second),
        ParticleStream.NextUv => Picture(particle, effect.Look, framesAhead: 1).Uv,
        ParticleStream.Center => new Vector4(particle.Position, 0),
        ParticleStream.Velocity => new Vector4(particle.Way, 0),
        ParticleStream.Size => new Vector4(SizeAndColor(particle, effect).Size, 0),
        ParticleStream.Rotation => new Vector4(particle.Rotation, 0),
        ParticleStream.Spin => new Vector4(SpinOf(particle, effect), 0),
        ParticleStream.Noise => effect.Noise != null ? new Vector4(Whirl(particle, effect.Noise), 0) : default,
        _ => Vector4.CreateScalar(NumberOf(stream, particle, effect.Look)),
    };

    static float NumberOf(ParticleStream stream, in Particle particle, ParticleLook look) => stream switch
    {
        ParticleStream.Speed => particle.Way.Length(),
        ParticleStream.Life => particle.Life,
        ParticleStream.InverseLifetime => 1 / particle.Lifetime,
        ParticleStream.Frame => (int)Frame(particle, look, look.FrameCount) % look.FrameCount,
        ParticleStream.FrameBlend => Frame(particle, look, look.FrameCount) % 1,
        _ => look.Roundness,
    };

    static Vector4 NumbersOf(ParticleNumbers? numbers, in Particle particle, uint use) =>
        numbers != null ? numbers.Evaluate(particle.Life, particle.Vary(use)) : default;
}
