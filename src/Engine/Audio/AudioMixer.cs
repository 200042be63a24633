using Engine.Content;
using Engine.Loop;

namespace Engine.Audio;

/// <summary>
/// Mixes all voices. With a sound card, its thread does so ahead of time; without one, the frame loop advances the mixer's clock, so
/// that sounds still end on time. Start times are sample-accurate.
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
    static MixingAhead? s_card;
    static long s_time, s_played;
    static double s_owedSamples;

    /// <summary>Receives what is mixed without a sound card, for tests and recordings.</summary>
    internal static event Action<ReadOnlySpan<float>>? Mixed;

    /// <summary>The volume of everything but music.</summary>
    public static float Volume { get; set; } = 1;

    /// <summary>Silences everything but music without moving it on.</summary>
    public static bool IsPaused { get; set; }

    /// <summary>Seconds played since the start.</summary>
    public static double Clock => (double)Volatile.Read(ref s_played) / Frequency;

    public static bool HasDevice => SoundCard.IsOpen;

    /// <summary>Joins the frame, and opens the sound card unless the game is to be mute.</summary>
    public static void Connect(bool openDevice)
    {
        FrameLoop.Add(FrameStep.Sound, 0, MoveWithoutDevice);
        FrameLoop.Add(FrameStep.FrameEnd, 10, AudioClip.DecodeWaiting);
        Assets.AddLoader(AudioClip.Load);
        if (openDevice) SoundCard.Open();
    }

    /// <summary>Takes half a second at most, whatever state the system's sound is in.</summary>
    public static void Close() => SoundCard.Close();

    /// <summary>
    /// How far the music is mixed, in samples. It moves on together with the voices, under the lock, and with a sound card is ahead of
    /// the <see cref="Clock"/>.
    /// </summary>
    internal static long Now => Volatile.Read(ref s_time);

    internal static Lock.Scope Enter() => s_lock.EnterScope();

    internal static long SampleAt(double clock) => (long)Math.Round(clock * Frequency);

    internal static void Add(Voice voice)
    {
        lock (s_lock) s_voices.Add(voice);
    }

    internal static void Remove(Voice voice)
    {
        lock (s_lock)
        {
            s_voices.Remove(voice);
            s_card?.GiveBackQueue(voice);
        }
    }

    static void MoveWithoutDevice()
    {
        if (HasDevice) return;

        // A frame can have lasted a night, if the computer slept.
        s_owedSamples += Math.Min(Time.UnscaledDelta, Time.MaxDelta) * (double)Frequency;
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

            MoveTo(s_time + block.Length / 2, s_time + block.Length / 2);
        }

        for (int i = 0; i < block.Length; i++) block[i] = Soften(block[i]);
        Mixed?.Invoke(block);
    }

    /// <summary>Mixes for a sound card from now on. Null if there is none any more: what waited there is lost.</summary>
    internal static void ChangeCard(MixingAhead? card)
    {
        lock (s_lock)
        {
            s_card = card;
            foreach (var voice in s_voices) voice.Queue = null;
        }
    }

    /// <summary>Keeps the sound card supplied. Called by its thread.</summary>
    internal static void MixAhead()
    {
        lock (s_lock)
        {
            if (s_card == null) return;
            long time = s_card.Fill(s_voices, s_time, IsPaused ? null : Volume);
            MoveTo(time, s_card.Played);
        }
    }

    internal static float Soften(float sample)
    {
        float strength = MathF.Abs(sample);
        if (strength <= Knee) return sample;
        return MathF.CopySign(Knee + (Ceiling - Knee) * MathF.Tanh((strength - Knee) / (Ceiling - Knee)), sample);
    }

    static void MoveTo(long time, long played)
    {
        Volatile.Write(ref s_time, time);
        Volatile.Write(ref s_played, played);
    }

    internal static void Reset()
    {
        ChangeCard(null);
        lock (s_lock) s_voices.Clear();
        (Volume, IsPaused, s_time, s_played, s_owedSamples) = (1, false, 0, 0, 0);
        Mixed = null;
        AudioClip.ForgetWaiting();
    }
}
