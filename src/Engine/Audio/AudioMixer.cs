using Engine.Content;
using Engine.Logging;
using Engine.Loop;

namespace Engine.Audio;

/// <summary>
/// Mixes all voices into one stereo stream. With a sound card, the audio thread pulls the samples; without one, the frame loop
/// advances the mixer's clock, so that sounds still end on time. Start times are sample-accurate.
/// </summary>
public static class AudioMixer
{
    public const int Frequency = 44100;

    /// <summary>Above this level the sum is soft-clipped: many hits at once must not crackle.</summary>
    const float Knee = 0.75f;

    /// <summary>What the sum never reaches (-0.5 dB): between the samples, a sound card overshoots them.</summary>
    const float Ceiling = 0.94f;

    static readonly Lock s_lock = new();
    static readonly List<Voice> s_voices = [];
    static readonly float[] s_block = new float[4096];
    static long s_time;
    static double s_owedSamples;

    /// <summary>Receives the mixed output, for tests and recordings.</summary>
    internal static event Action<ReadOnlySpan<float>>? Mixed;

    /// <summary>The volume of everything but music.</summary>
    public static float Volume { get; set; } = 1;

    /// <summary>Silences everything but music without moving it on.</summary>
    public static bool IsPaused { get; set; }

    /// <summary>Seconds mixed since the start.</summary>
    public static double Clock => (double)Now / Frequency;

    public static bool HasDevice => SoundCard.IsOpen;

    /// <summary>Joins the frame, and opens the sound card unless the game is to be mute.</summary>
    public static void Connect(bool openDevice)
    {
        FrameLoop.Add(FrameStep.Sound, 0, MoveWithoutDevice);
        FrameLoop.Add(FrameStep.FrameEnd, 10, AudioClip.DecodeWaiting);
        FreshStart.Add(Reset);
        Assets.AddLoader(AudioClip.Load);
        if (openDevice) SoundCard.Open();
    }

    /// <summary>Takes half a second at most, whatever state the system's sound is in.</summary>
    public static void Close() => SoundCard.Close();

    /// <summary>In samples. It moves on together with the voices, under the lock.</summary>
    internal static long Now => Volatile.Read(ref s_time);

    internal static Lock.Scope Enter() => s_lock.EnterScope();

    internal static long SampleAt(double clock) => (long)Math.Round(clock * Frequency);

    internal static void Add(Voice voice)
    {
        lock (s_lock) s_voices.Add(voice);
    }

    internal static void Remove(Voice voice)
    {
        lock (s_lock) s_voices.Remove(voice);
    }

    static void MoveWithoutDevice()
    {
        if (HasDevice) return;
        s_owedSamples += Time.UnscaledDelta * (double)Frequency;
        while (s_owedSamples >= 1)
        {
            int frames = Math.Min((int)s_owedSamples, s_block.Length / 2);
            Mix(s_block.AsSpan(0, frames * 2));
            s_owedSamples -= frames;
        }
    }

    /// <summary>Fills the next block of stereo samples, and moves the clock on.</summary>
    internal static void Mix(Span<float> block)
    {
        block.Clear();
        lock (s_lock)
        {
            foreach (var voice in s_voices)
            {
                if (!IsPaused || voice.IgnoresOutput) voice.Mix(block, s_time, Volume);
            }

            Volatile.Write(ref s_time, s_time + block.Length / 2);
        }

        for (int i = 0; i < block.Length; i++) block[i] = Soften(block[i]);
        Mixed?.Invoke(block);
    }

    static float Soften(float sample)
    {
        float strength = MathF.Abs(sample);
        if (strength <= Knee) return sample;
        return MathF.CopySign(Knee + (Ceiling - Knee) * MathF.Tanh((strength - Knee) / (Ceiling - Knee)), sample);
    }

    static void Reset()
    {
        lock (s_lock) s_voices.Clear();
        (Volume, IsPaused, s_time, s_owedSamples) = (1, false, 0, 0);
        Mixed = null;
        AudioClip.ForgetWaiting();
    }
}
