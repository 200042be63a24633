using Engine.Drawing;
using Engine.Loop;
using Engine.Objects;
using Foundation;

namespace Bench;

/// <summary>An effect from a pool, compared with the same effect created and destroyed each time.</summary>
static class PoolsBench
{
    const int Frames = 1000;
    const int EffectsAFrame = 5;

    public static void Run()
    {
        MainThread.Claim();
        FrameLoop.IsDrawing = false;
        var template = SceneObject.CreateTemplate("Effect").Add<PoolObject>();
        for (int i = 0; i < 3; i++) new SceneObject("Sparkle", template.Owner).Add<SpriteRenderer>();

        template.AutoReturnAfterMs = 500;
        Measure("rented, returns by itself", () => PrefabPool.Rent(template));
        template.AutoReturnAfterMs = PrefabPool.NeverReturn;
        Measure("rented and returned", () => PrefabPool.Rent(template).Release());
        Measure("made and destroyed", () => template.Owner.Clone().DestroyNow());
    }

    /// <summary>Only the effects are timed, not the frames.</summary>
    static void Measure(string name, Action play)
    {
        PlayFrames();
        var samples = PlayFrames();
        Console.WriteLine($"{name}: {samples.MedianMs * 1000 / EffectsAFrame:0.0} us, "
            + $"{samples.AverageBytes / EffectsAFrame:0.0} bytes an effect");

        Samples PlayFrames() => Samples.Take(Frames, PlayEffects, static () =>
        {
            FrameLoop.RunFrame(1 / 60.0);
            return true;
        });

        void PlayEffects()
        {
            for (int i = 0; i < EffectsAFrame; i++) play();
        }
    }
}
