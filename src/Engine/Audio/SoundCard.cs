using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Logging;
using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>
/// The system's sound output, which pulls samples from the <see cref="AudioMixer"/>. A thread of its own opens it, and opens it anew
/// when it is lost or wasn't there yet: calls about it can hang for as long as the system's sound server does.
/// </summary>
static unsafe class SoundCard
{
    /// <summary>Seconds without a request for samples after which the output counts as lost.</summary>
    const int Patience = 3;

    const int SecondsToNextTry = 2;

    static readonly float[] s_block = new float[4096];
    static readonly ManualResetEventSlim s_closing = new();
    static Thread? s_watch;
    static int s_requests;

    /// <summary>Samples are being asked for. May be read by any thread.</summary>
    public static bool IsOpen { get; private set; }

    /// <summary>Returns at once; the first sounds may be missed.</summary>
    public static void Open()
    {
        s_watch = new Thread(Watch) { IsBackground = true, Name = "Sound" };
        s_watch.Start();
    }

    /// <summary>Waits half a second at most; what hangs longer ends with the program.</summary>
    public static void Close()
    {
        s_closing.Set();
        s_watch?.Join(TimeSpan.FromMilliseconds(500));
    }

    static void Watch()
    {
        AlsaLog.Silence();
        bool isReported = false;
        while (!s_closing.IsSet)
        {
            IsOpen = TryOpen();
            if (IsOpen)
            {
                WaitForLoss();
                IsOpen = isReported = false;
            }
            else
            {
                if (!isReported) EngineLog.Warning($"No sound can be played: {SDL_GetError()}");
                isReported = true;
                s_closing.Wait(TimeSpan.FromSeconds(SecondsToNextTry));
            }

            // Not only the stream: SDL stays without a sound server that it has once lost.
            if (SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) != 0) SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        }
    }

    static bool TryOpen()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return false;
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = AudioMixer.Frequency };
        AwaitReportsAtQuit(format);
        var stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, 0);
        if (stream == null || !SDL_ResumeAudioStreamDevice(stream)) return false;

        // While a sound server restarts, any other driver would take the card away from it.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, SDL_GetCurrentAudioDriver());
        return true;
    }

    /// <summary>Counts seconds that the thread has lived through: a computer that slept asked for nothing either.</summary>
    static void WaitForLoss()
    {
        for (int silent = 0; silent < Patience && HasDevice() && !s_closing.Wait(TimeSpan.FromSeconds(1));)
            silent = Interlocked.Exchange(ref s_requests, 0) > 0 ? 0 : silent + 1;
    }

    /// <summary>SDL goes on asking for samples on behalf of a device that was lost.</summary>
    static bool HasDevice()
    {
        using var devices = SDL_GetAudioPlaybackDevices();
        return devices is { Count: > 0 };
    }

    /// <summary>
    /// A lost device reports itself to the main thread, and SDL would free it at its end without waiting for that. It closes the newest
    /// stream first: an older one, which is never played, then holds it up until the main thread has handled all reports.
    /// </summary>
    static void AwaitReportsAtQuit(SDL_AudioSpec format)
    {
        var last = SDL_CreateAudioStream(&format, &format);
        SDL_SetPointerPropertyWithCleanup(SDL_GetAudioStreamProperties(last), "reports"u8, (nint)last, &AwaitReports, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void AwaitReports(nint userdata, nint value)
    {
        if (!s_closing.IsSet) SDL_RunOnMainThread(&DoNothing, 0, wait_complete: true);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void DoNothing(nint userdata) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(nint userdata, SDL_AudioStream* stream, int neededBytes, int totalBytes)
    {
        Interlocked.Increment(ref s_requests);
        int samples = neededBytes / sizeof(float);
        while (samples > 0)
        {
            int count = Math.Min(samples, s_block.Length);
            AudioMixer.Mix(s_block.AsSpan(0, count));
            fixed (float* block = s_block) SDL_PutAudioStreamData(stream, (nint)block, count * sizeof(float));
            samples -= count;
        }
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
