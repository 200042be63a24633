using Engine.Audio;
using Engine.Objects;

namespace Driver;

/// <summary>
/// Writes what a player would hear to a WAV file, until it is disposed. A label track for sound editors beside it, NAME.txt, tells when
/// each sound began and at which volume, which screens opened, and what the script did.
/// </summary>
sealed class SoundRecorder : IDisposable
{
    const int Channels = 2;
    const int HeaderSize = 44;

    readonly Session m_session;
    readonly BinaryWriter m_file;
    readonly StreamWriter m_labels;

    /// <summary>Where each source stood after the last frame.</summary>
    readonly Dictionary<AudioSource, (AudioClip? Clip, int Position)> m_heard = [];

    List<string> m_screens = [];
    string m_line = "";

    public SoundRecorder(Session session, string path)
    {
        m_session = session;
        m_file = new BinaryWriter(File.Create(path));
        m_labels = new StreamWriter(Path.ChangeExtension(path, ".txt"));
        m_file.Write(new byte[HeaderSize]);
        AudioMixer.Mixed += Write;
        m_session.FrameRan += WriteLabels;
    }

    double Seconds => (double)(m_file.BaseStream.Length - HeaderSize) / (Channels * sizeof(short) * AudioMixer.Frequency);

    public void Dispose()
    {
        AudioMixer.Mixed -= Write;
        m_session.FrameRan -= WriteLabels;
        m_labels.Dispose();
        WriteHeader((int)m_file.BaseStream.Length - HeaderSize);
        m_file.Dispose();
    }

    void Write(ReadOnlySpan<float> block)
    {
        foreach (float sample in block) m_file.Write((short)(sample * short.MaxValue));
    }

    void WriteLabels()
    {
        if (m_session.Line != m_line) Label("> " + (m_line = m_session.Line));
        var screens = ScreenTopics.Screens().ToList();
        foreach (string screen in screens.Except(m_screens)) Label($"[{screen}]");
        m_screens = screens;
        foreach (var source in Scenes.FindComponents<AudioSource>())
        {
            var clip = source.IsPlaying ? source.Clip : null;
            var before = m_heard.GetValueOrDefault(source);
            m_heard[source] = (clip, source.SamplePosition);
            if (clip == null || (clip == before.Clip && source.SamplePosition > before.Position)) continue;
            Label($"{clip.Name} {source.Volume:0.00}", clip.Seconds);
        }
    }

    void Label(string text, double seconds = 0) =>
        m_labels.WriteLine($"{Seconds:0.000}\t{Seconds + seconds:0.000}\t{text}");

    void WriteHeader(int size)
    {
        const int Frame = Channels * sizeof(short);
        m_file.Seek(0, SeekOrigin.Begin);
        m_file.Write("RIFF"u8);
        m_file.Write(size + HeaderSize - 8);
        m_file.Write("WAVEfmt "u8);
        m_file.Write(16);
        m_file.Write((short)1);
        m_file.Write((short)Channels);
        m_file.Write(AudioMixer.Frequency);
        m_file.Write(AudioMixer.Frequency * Frame);
        m_file.Write((short)Frame);
        m_file.Write((short)(8 * sizeof(short)));
        m_file.Write("data"u8);
        m_file.Write(size);
    }
}
