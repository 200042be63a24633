using System.Buffers;
using System.Buffers.Binary;
using Engine.Content;
using Engine.Device;
using Engine.Logging;
using Engine.Objects;
using NVorbis;

namespace Engine.Audio;

/// <summary>
/// A sound or a piece of music, held ready to be mixed. It is decoded in the background, much faster than it is played.
/// </summary>
public sealed class AudioClip : EngineObject
{
    /// <summary>Playing a shorter clip blocks until it is decoded, so that a shot is audible the first time, too.</summary>
    const double ShortSeconds = 3;

    /// <summary>Seconds that must be decoded before playback can start.</summary>
    const int SecondsAhead = 1;

    /// <summary>How much of a sound the ear takes in at once, in seconds.</summary>
    const double HeardAtOnce = 0.4;

    /// <summary>How many values are decoded at a time.</summary>
    const int BlockLength = 16384;

    static readonly List<AudioClip> s_waiting = [];

    /// <summary>The absolute path: the content folders may have changed by the time of decoding.</summary>
    readonly string? m_file;

    Task? m_decoding;
    int m_decodedLength;
    float? m_power;

    /// <summary>The samples are interleaved by channel.</summary>
    public AudioClip(string name, short[] samples, int channels, int frequency)
    {
        Name = name;
        Channels = channels;
        Frequency = frequency;
        Length = m_decodedLength = samples.Length / channels;
        Samples = samples;
    }

    AudioClip(string name, string file, VorbisHeader header)
    {
        Name = name;
        (Channels, Frequency, Length) = header;
        Samples = GC.AllocateUninitializedArray<short>(Length * Channels);
        m_file = file;
        s_waiting.Add(this);
    }

    /// <summary>If false, files load as silence of their length: for runs without audio output.</summary>
    internal static bool DecodesFiles { get; set; } = true;

    public int Channels { get; }

    /// <summary>Samples a second.</summary>
    public int Frequency { get; }

    /// <summary>In samples of one channel.</summary>
    public int Length { get; }

    public float Seconds => (float)Length / Frequency;

    /// <summary>
    /// How loud it begins at full volume: the mean square that is heard in its first 0.4 seconds. Those of several sounds add up.
    /// Waits for the decoder when first asked for.
    /// </summary>
    public float Power => m_power ??= MeasurePower();

    /// <summary>The clip can be played from its start without having to wait.</summary>
    public bool IsReady => IsReadyFrom(0);

    /// <summary>How much of <see cref="Samples"/> is there already. Read by the mixer's thread.</summary>
    internal int DecodedLength => Volatile.Read(ref m_decodedLength);

    internal short[] Samples { get; }

    /// <summary>The loader for "sound/coin" or "music/main".</summary>
    public static AudioClip? Load(string path)
    {
        string file = path + ".ogg";
        if (!ContentFiles.Exists(file)) return null;
        file = ContentFiles.FullPath(file);
        using var stream = SafeFile.Open(file);
        var header = VorbisHeader.Read(stream);
        if (DecodesFiles) return new AudioClip(path, file, header);
        var (channels, frequency, length) = header;
        return new AudioClip(path, new short[length * channels], channels, frequency);
    }

    /// <summary>The clip can be played from that sample on without having to wait.</summary>
    public bool IsReadyFrom(int position) => DecodedLength >= Math.Min(Length, position + SecondsAhead * Frequency);

    /// <summary>Decodes what was loaded during the frame, so that it doesn't hold up the picture.</summary>
    internal static void DecodeWaiting()
    {
        foreach (var clip in s_waiting) clip.StartDecoding();
        s_waiting.Clear();
    }

    internal static void ForgetWaiting() => s_waiting.Clear();

    /// <summary>Long clips begin in silence, if need be.</summary>
    internal void PrepareToPlay()
    {
        StartDecoding();
        if (Seconds <= ShortSeconds) m_decoding?.Wait();
    }

    internal void FinishDecoding()
    {
        StartDecoding();
        m_decoding?.Wait();
    }

    /// <summary>The ear hears 4 dB more of what is bright, as in ITU-R BS.1770.</summary>
    float MeasurePower()
    {
        const float Brightness = 0.58f, BrightFrom = 1500;
        FinishDecoding();
        float dark = 0, sum = 0, step = 1 - MathF.Exp(-MathF.Tau * BrightFrom / Frequency);
        int window = (int)(HeardAtOnce * Frequency) * Channels;
        for (int i = 0; i < Math.Min(window, Samples.Length); i += Channels)
        {
            float sample = Samples[i] * (1f / 32768);
            dark += step * (sample - dark);
            sample += Brightness * (sample - dark);
            sum += sample * sample;
        }

        return sum * Channels / window;
    }

    /// <summary>Decoding music takes long, so it must not occupy a thread of the pool.</summary>
    void StartDecoding()
    {
        if (m_file == null || m_decoding != null) return;
        m_decoding = Task.Factory.StartNew(
            () => Decode(m_file), Seconds > ShortSeconds ? TaskCreationOptions.LongRunning : TaskCreationOptions.None);
    }

    void Decode(string file)
    {
        int decoded = 0;
        try
        {
            using var reader = new VorbisReader(SafeFile.Open(file));
            ReadSamples(reader, ref decoded);
        }
        catch (Exception e)
        {
            EngineLog.Exception(new InvalidDataException($"content/{Name}.ogg is damaged; its rest is silent.", e));
        }

        Samples.AsSpan(decoded).Clear();
        Volatile.Write(ref m_decodedLength, Length);
    }

    void ReadSamples(VorbisReader reader, ref int decoded)
    {
        float[] part = ArrayPool<float>.Shared.Rent(BlockLength);
        while (decoded < Samples.Length)
        {
            int count = reader.ReadSamples(part, 0, Math.Min(part.Length / Channels * Channels, Samples.Length - decoded));
            if (count == 0) break;
            for (int i = 0; i < count; i++) Samples[decoded + i] = (short)(Math.Clamp(part[i], -1f, 1f) * short.MaxValue);
            decoded += count;
            Volatile.Write(ref m_decodedLength, decoded / Channels);
        }

        ArrayPool<float>.Shared.Return(part);
    }
}

/// <summary>A sound file's format and length, read from its header, since starting the decoder is slow.</summary>
readonly record struct VorbisHeader(int Channels, int Frequency, int Length)
{
    /// <summary>No page of the file is longer.</summary>
    const int MaxPage = 27 + 255 + 255 * 255;

    /// <summary>The first page holds the format, the last one how many samples have ended with it.</summary>
    public static VorbisHeader Read(Stream file)
    {
        Span<byte> first = stackalloc byte[44];
        file.ReadExactly(first);
        if (!first.StartsWith("OggS"u8) || !first[28..].StartsWith("\u0001vorbis"u8))
            throw new InvalidDataException("It is no Ogg Vorbis file.");
        byte[] end = new byte[Math.Min(file.Length, MaxPage)];
        file.Seek(-end.Length, SeekOrigin.End);
        file.ReadExactly(end);
        long length = BinaryPrimitives.ReadInt64LittleEndian(end.AsSpan(end.AsSpan().LastIndexOf("OggS"u8) + 6));
        int frequency = BinaryPrimitives.ReadInt32LittleEndian(first[40..]);
        if (first[39] == 0 || frequency <= 0 || length is < 0 or > int.MaxValue / 2)
            throw new InvalidDataException("Its format makes no sense.");
        return new VorbisHeader(first[39], frequency, (int)length);
    }
}
