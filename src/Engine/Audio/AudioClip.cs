using Engine.Assets;
using Engine.Objects;
using NVorbis;

namespace Engine.Audio;

/// <summary>
/// A sound or a piece of music, held ready to be mixed. Long ones are decoded in the background; until that is done they
/// keep silent, but their length is known at once.
/// </summary>
public sealed class AudioClip : EngineObject
{
    /// <summary>Shorter clips are ready when they have been loaded: a shot must be heard at its first call, too.</summary>
    const double BackgroundSeconds = 3;

    short[]? m_samples;

    /// <summary>The samples of all channels take turns.</summary>
    public AudioClip(string name, short[] samples, int channels, int frequency)
    {
        Name = name;
        Channels = channels;
        Frequency = frequency;
        Length = samples.Length / channels;
        m_samples = samples;
    }

    AudioClip(string name, VorbisReader reader)
    {
        Name = name;
        Channels = reader.Channels;
        Frequency = reader.SampleRate;
        Length = (int)reader.TotalSamples;
    }

    public int Channels { get; }

    /// <summary>Samples a second.</summary>
    public int Frequency { get; }

    /// <summary>In samples of one channel.</summary>
    public int Length { get; }

    public float Seconds => (float)Length / Frequency;

    /// <summary>False while the clip is still being decoded and keeps silent.</summary>
    public bool IsReady => Samples != null;

    /// <summary>None while the clip is still being decoded. Read by the mixer's thread.</summary>
    internal short[]? Samples => Volatile.Read(ref m_samples);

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
        using (reader)
        {
            var samples = new short[Length * Channels];
            float[] part = new float[Frequency * Channels];
            int at = 0;
            while (at < samples.Length)
            {
                int count = reader.ReadSamples(part, 0, Math.Min(part.Length, samples.Length - at));
                if (count == 0) break;
                for (int i = 0; i < count; i++) samples[at + i] = (short)(Math.Clamp(part[i], -1f, 1f) * short.MaxValue);
                at += count;
            }

            Volatile.Write(ref m_samples, samples);
        }
    }
}
