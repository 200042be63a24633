using System.Diagnostics;
using System.Globalization;
using Engine.Audio;
using Engine.Content;
using Engine.Loop;
using Engine.Objects;
using Foundation;
using Foundation.Audio;

namespace Bench;

/// <summary>What sound costs: until music begins, while much plays at once, and for each hit.</summary>
static class SoundBench
{
    const int Voices = 32;

    public static void Run()
    {
        MainThread.Claim();
        FrameLoop.IsDrawing = false;
        AudioMixer.Connect(openDevice: false);
        MeasureLoading();
        Assets.Load<VariableService>("services/VariableService").OnCreate();
        MeasureMixing();
        MeasureHits();
    }

    static void MeasureLoading()
    {
        var watch = Stopwatch.StartNew();
        var music = Assets.Load<AudioClip>("music/gameplay");
        Print("ms to load music", watch.Elapsed.TotalMilliseconds);
        while (!music.IsReady) Thread.Yield();
        Print("ms until it can begin", watch.Elapsed.TotalMilliseconds);
        while (music.DecodedLength < music.Length) Thread.Yield();
        Print("times faster decoded than played", music.Seconds / watch.Elapsed.TotalSeconds);
    }

    static void MeasureMixing()
    {
        var sources = new List<AudioSource>();
        for (int i = 0; i < Voices; i++)
        {
            var source = new SceneObject("source").Add<AudioSource>();
            (source.Clip, source.IsLooping, source.Pitch) = (Assets.Load<AudioClip>("music/gameplay"), true, 1.03f);
            source.Play();
            sources.Add(source);
        }

        RunFrames(300);
        var watch = Stopwatch.StartNew();
        RunFrames(600);
        Print($"% of one core for {Voices} voices", watch.Elapsed.TotalSeconds / 10 * 100);
        foreach (var source in sources) source.Owner.Destroy();
        RunFrames(1);
    }

    static void MeasureHits()
    {
        var hit = Assets.Load<SfxAsset>("sound/hit-wood");
        for (int i = 0; i < 200; i++) PlayHit();
        long before = GC.GetAllocatedBytesForCurrentThread();
        const int Hits = 1000;
        for (int i = 0; i < Hits; i++) PlayHit();
        Print("bytes allocated for each hit", (GC.GetAllocatedBytesForCurrentThread() - before) / (double)Hits);

        void PlayHit()
        {
            SfxPlayer.Instance.PlaySfx(hit, 1);
            RunFrames(6);
        }
    }

    static void RunFrames(int count)
    {
        for (int i = 0; i < count; i++) FrameLoop.RunFrame(1 / 60.0);
    }

    static void Print(string what, double value) =>
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{value,10:0.0}  {what}"));
}
