using Engine.Assets;
using Engine.Logging;
using Engine.Objects;
using NVorbis;

namespace Engine.Audio;

/// <summary>
/// A sound or a piece of music, held ready to be mixed. Long ones are decoded in the background, much faster than they are
/// played, so they can begin at once.
/// </summary>
public sealed class AudioClip : EngineObject
{
    /// <summary>Shorter clips are ready when they have been loaded: a shot must be heard at its first call, too.</summary>
    const double BackgroundSeconds = 3;

    /// <summary>Enough to begin with.</summary>
    const int SecondsAhead = 1;

    int m_decodedLength;

    /// <summary>The samples of all channels take turns.</summary>
    public AudioClip(string name, short[] samples, int channels, int frequency)
    {
        Name = name;
        Channels = channels;
        Frequency = frequency;
        Length = m_decodedLength = samples.Length / channels;
        Samples = samples;
    }

    AudioClip(string name, VorbisReader reader)
    {
        Name = name;
        Channels = reader.Channels;
        Frequency = reader.SampleRate;
        Length = (int)reader.TotalSamples;
        Samples = new short[Length * Channels];
    }

    public int Channels { get; }

    /// <summary>Samples a second.</summary>
    public int Frequency { get; }

    /// <summary>In samples of one channel.</summary>
    public int Length { get; }

    public float Seconds => (float)Length / Frequency;

    /// <summary>It can be played from its start without having to wait.</summary>
    public bool IsReady => DecodedLength >= Math.Min(Length, SecondsAhead * Frequency);

    /// <summary>How much of <see cref="Samples"/> is there already. Read by the mixer's thread.</summary>
    internal int DecodedLength => Volatile.Read(ref m_decodedLength);

    internal short[] Samples { get; }

    /// <summary>The loader for "sound/coin" or "music/main".</summary>
    public static AudioClip? Load(string path)
    {
        string file = path + ".ogg";
        if (!ContentFiles.Exists(file)) return null;
        var reader = new VorbisReader(ContentFiles.Open(file));
        var clip = new AudioClip(path, reader);
        if (clip.Seconds <= BackgroundSeconds) clip.Decode(reader);
        else Task.Run(() => clip.Decode(reader));
        return clip;
    }

    void Decode(VorbisReader reader)
    {
        try
        {
            using (reader) ReadSamples(reader);
        }
        catch (Exception e)
        {
            EngineLog.Exception(new InvalidDataException($"content/{Name}.ogg is damaged; its rest is silent.", e));
        }

        Volatile.Write(ref m_decodedLength, Length);
    }

    void ReadSamples(VorbisReader reader)
    {
        float[] part = new float[Frequency * Channels];
        int at = 0;
        while (at < Samples.Length)
        {
            int count = reader.ReadSamples(part, 0, Math.Min(part.Length, Samples.Length - at));
            if (count == 0) return;
            for (int i = 0; i < count; i++) Samples[at + i] = (short)(Math.Clamp(part[i], -1f, 1f) * short.MaxValue);
            at += count;
            Volatile.Write(ref m_decodedLength, at / Channels);
        }
    }
}
