using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Logging;
using Engine.Loop;
using SDL;
using static Engine.Audio.SoundLibrary;

namespace Engine.Audio;

/// <summary>
/// The system's sound output. A thread of its own opens it, has the <see cref="AudioMixer"/> keep it supplied, and opens it anew when
/// it is lost or wasn't there yet: calls about it can hang for as long as the system's sound server does.
/// </summary>
static unsafe class SoundCard
{
    /// <summary>Seconds without playing anything after which the output counts as lost.</summary>
    const int Patience = 3;

    const int SecondsToNextTry = 2;

    /// <summary>Milliseconds between two looks at what has been played.</summary>
    const int Interval = 20;

    /// <summary>Seconds behind other windows, where the game is unheard, after which the output is closed.</summary>
    const int SecondsBehind = 10;

    /// <summary>Milliseconds between two looks at whether the player is back.</summary>
    const int BehindInterval = 100;

    /// <summary>
    /// Samples that the system takes at a time, 46 milliseconds. Its own threads can be late by as much before it is heard, but so can
    /// a shot.
    /// </summary>
    static ReadOnlySpan<byte> DeviceBlock => "2048"u8;

    static readonly AutoResetEvent s_wake = new(false);
    static readonly SDL_AudioSpec s_format = new() { format = SDL3.SDL_AUDIO_F32, channels = 2, freq = AudioMixer.Frequency };
    static volatile bool s_isClosing;
    static Thread? s_watch;

    /// <summary>Sound is being played. May be read by any thread.</summary>
    public static bool IsOpen { get; private set; }

    /// <summary>Returns at once; the first sounds may be missed.</summary>
    public static void Open()
    {
        s_watch = new Thread(Watch) { IsBackground = true, Name = "Sound" };
        s_watch.Start();
    }

    /// <summary>A sound has begun, and isn't to wait for the thread's next look.</summary>
    public static void Wake() => s_wake.Set();

    /// <summary>Waits half a second at most; what hangs longer ends with the program.</summary>
    public static void Close()
    {
        s_isClosing = true;
        s_wake.Set();
        s_watch?.Join(TimeSpan.FromMilliseconds(500));
    }

    static void Watch()
    {
        SystemSoundLogs.Silence();

        // On Linux the threads of the sound server's library, which this one starts, inherit it.
        SDL_SetCurrentThreadPriority(SDL_ThreadPriority.SDL_THREAD_PRIORITY_HIGH);

        // The system lists the volumes of its programs by name.
        SDL_SetAppMetadata(App.Name, App.Version, App.Identifier);
        bool isReported = false;
        while (!s_isClosing)
        {
            // Playing silence would keep the computer's sound awake, and wake the processor hundreds of times a second.
            if (!App.HasFocus)
            {
                s_wake.WaitOne(BehindInterval);
                continue;
            }

            IsOpen = TryOpen();
            if (IsOpen)
            {
                PlayUntilLost();
                IsOpen = isReported = false;
                AudioMixer.ChangeCard(null);
            }
            else
            {
                if (!isReported) EngineLog.Warning($"No sound can be played: {Marshal.PtrToStringUTF8((nint)SDL_GetError())}");
                isReported = true;
                for (int i = 0; i < SecondsToNextTry * 1000 / Interval && !s_isClosing; i++) Thread.Sleep(Interval);
            }

            // Not only the stream: SDL stays without a sound server that it has once lost.
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        }
    }

    static bool TryOpen()
    {
        SDL_SetHint(SDL3.SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, DeviceBlock);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return false;
        var format = s_format;
        var device = SDL_OpenAudioDevice(SDL3.SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format);
        if (device == 0) return false;
        var queues = Enumerable.Range(0, MixingAhead.QueueCount).Select(_ => new Queue(device)).ToList();
        AudioMixer.ChangeCard(new MixingAhead(queues, AudioMixer.Now));

        // While a sound server restarts, any other driver would take the card away from it.
        SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, MemoryMarshal.CreateReadOnlySpanFromNullTerminated(SDL_GetCurrentAudioDriver()));
        return true;
    }

    /// <summary>Counts seconds that the thread has lived through: a computer that slept played nothing either.</summary>
    static void PlayUntilLost()
    {
        double played = 0;
        for (int silent = 0, behind = 0, looks = 1; silent < Patience && behind < SecondsBehind && !s_isClosing; looks++)
        {
            AudioMixer.MixAhead();

            // Follows the player to another output.
            SDL_PumpEvents();
            if (s_wake.WaitOne(Interval) || looks % (1000 / Interval) != 0) continue;
            if (!HasDevice()) return;
            behind = App.HasFocus ? 0 : behind + 1;
            silent = AudioMixer.Clock > played ? 0 : silent + 1;
            played = AudioMixer.Clock;
        }
    }

    /// <summary>SDL goes on playing for a device that was lost.</summary>
    static bool HasDevice()
    {
        int count;
        SDL_free(SDL_GetAudioPlaybackDevices(&count));
        return count > 0;
    }

    /// <summary>A stream of SDL, whose own thread plays it. It is freed together with SDL's sound.</summary>
    sealed class Queue : ISoundQueue
    {
        const int SampleSize = 2 * sizeof(float);

        readonly SDL_AudioStream* m_stream;

        public Queue(SDL_AudioDeviceID device)
        {
            var format = s_format;
            m_stream = SDL_CreateAudioStream(&format, &format);
            SDL_BindAudioStream(device, m_stream);
        }

        public int Waiting => SDL_GetAudioStreamQueued(m_stream) / SampleSize;

        public void Add(ReadOnlySpan<float> block)
        {
            fixed (float* samples = block) SDL_PutAudioStreamData(m_stream, samples, block.Length * sizeof(float));
        }

        /// <summary>SDL keeps back the last samples until it knows what to blend them with.</summary>
        public void End() => SDL_FlushAudioStream(m_stream);
    }
}

/// <summary>
/// Silences what SDL plays with. Without a sound card, ALSA logs its whole device search to the terminal, and without a configuration
/// PipeWire logs each try.
/// </summary>
static unsafe class SystemSoundLogs
{
    public static void Silence()
    {
        if (!OperatingSystem.IsLinux()) return;
        nint alsa = Find("libasound.so.2", "snd_lib_error_set_handler"), pipeWire = Find("libpipewire-0.3.so.0", "pw_log_set_level");
        if (alsa != 0) ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)alsa)(&Ignore);
        if (pipeWire != 0) ((delegate* unmanaged[Cdecl]<int, void>)pipeWire)(0);
    }

    /// <summary>The library stays loaded, and keeps what it was told.</summary>
    static nint Find(string library, string function) =>
        NativeLibrary.TryLoad(library, out nint handle) && NativeLibrary.TryGetExport(handle, function, out nint address) ? address : 0;

    /// <summary>The caller cleans up the stack (cdecl), so the parameters can be omitted.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore() { }
}
