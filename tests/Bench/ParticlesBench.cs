using System.Diagnostics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Objects;
using Foundation.ParticleEffects;

namespace Bench;

/// <summary>What a frame of many particles costs the main thread.</summary>
static class ParticlesBench
{
    const int Frames = 300;

    public static void Run()
    {
        MainThread.Claim();
        FrameLoop.IsDrawing = false;
        DrawingModule.Connect();
        foreach (int count in new[] { 100, 1000, 10_000 })
        {
            Measure($"{count} of a flat effect", AddPlayer(count, noise: false));
            Measure($"{count} of a flat effect in the wind", AddPlayer(count, noise: true));
            Measure($"{count} of a particle system", AddSystem(count));
        }
    }

    static void Measure(string what, SceneObject effect)
    {
        // Warm-up: until the effect has all its particles and the JIT has optimised its code.
        long start = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(start).TotalSeconds < 0.7) FrameLoop.RunFrame(1 / 60.0);
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Frames; i++) FrameLoop.RunFrame(1 / 60.0);
        var time = Stopwatch.GetElapsedTime(start);
        Console.WriteLine(
            $"{what}: {time.TotalMicroseconds / Frames:0} us, {GC.GetAllocatedBytesForCurrentThread() - bytes} bytes");
        effect.Destroy();
        FrameLoop.RunFrame(1 / 60.0);
    }

    static SceneObject AddPlayer(int count, bool noise)
    {
        var template = new ParticleEffectTemplate { Looping = true, MaxParticles = count };
        template.Emission.RateOverTime = count * 60;
        template.StartProperties.StartLifetime = 2;
        template.Noise = noise ? new ParticleNoiseSettings() : null;
        var player = new SceneObject("Effect").Add<ParticleEffectPlayer>();
        player.EffectTemplate = template;
        player.Play();
        return player.Owner;
    }

    static SceneObject AddSystem(int count)
    {
        var effect = new ParticleEffect { Loop = true, MaxParticles = count, Lifetime = 2 };
        effect.Emission.Rate = count * 60;
        var system = new SceneObject("Effect").Add<ParticleSystem>();
        system.Effect = effect;
        system.Play();
        return system.Owner;
    }
}
