using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Content;
using Engine.Logging;
using Engine.Loop;
using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>
/// Mixes all voices into one stereo stream. With a sound card, the audio thread pulls the samples; without one, the frame loop
/// advances the mixer's clock, so that sounds still end on time. Start times are sample-accurate.
/// </summary>
public static unsafe class AudioMixer
{
    public const int Frequency = 44100;

    /// <summary>Above this level the sum is soft-clipped: many hits at once must not crackle.</summary>
    const float Knee = 0.75f;

    /// <summary>What the sum never reaches (-0.5 dB): between the samples, a sound card overshoots them.</summary>
    const float Ceiling = 0.94f;

    static readonly Lock s_lock = new();
    static readonly List<Voice> s_voices = [];
    static float[] s_block = new float[4096];
    static SDL_AudioStream* s_stream;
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

    public static bool HasDevice => s_stream != null;

    /// <summary>Joins the frame, and opens the sound card unless the game is to be mute.</summary>
    public static void Connect(bool openDevice)
    {
        FrameLoop.Add(FrameStep.Sound, 0, MoveWithoutDevice);
        FrameLoop.Add(FrameStep.FrameEnd, 10, AudioClip.DecodeWaiting);
        FreshStart.Add(Reset);
        Assets.AddLoader(AudioClip.Load);
        if (!openDevice) return;
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Frequency };
        AlsaLog.Silence();
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            s_stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, 0);
        if (s_stream != null) SDL_ResumeAudioStreamDevice(s_stream);
        else EngineLog.Warning($"No sound can be played: {SDL_GetError()}");
    }

    public static void Close()
    {
        if (s_stream == null) return;
        SDL_DestroyAudioStream(s_stream);
        s_stream = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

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

    [System.Runtime.InteropServices.UnmanagedCallersOnly(CallConvs = [typeof(System.Runtime.CompilerServices.CallConvCdecl)])]
    static void Fill(nint userdata, SDL_AudioStream* stream, int neededBytes, int totalBytes)
    {
        int samples = neededBytes / sizeof(float);
        while (samples > 0)
        {
            int count = Math.Min(samples, s_block.Length);
            Mix(s_block.AsSpan(0, count));
            fixed (float* block = s_block) SDL_PutAudioStreamData(stream, (nint)block, count * sizeof(float));
            samples -= count;
        }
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

    static void Mix(Span<float> block)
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

/// <summary>Silences ALSA, which without a sound card logs its whole device search to the terminal.</summary>
static unsafe class AlsaLog
{
    public static void Silence()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libasound.so.2", out nint library)) return;
        if (!NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out nint setHandler)) return;
        ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)setHandler)(&Ignore);
    }

    /// <summary>The caller cleans up the stack (cdecl), so the parameters can be omitted.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore() { }
}
