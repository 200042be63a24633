using Engine.Audio;

namespace Driver;

/// <summary>Writes what a player would hear to a WAV file, until it is disposed.</summary>
sealed class SoundRecorder : IDisposable
{
    const int Channels = 2;
    const int HeaderSize = 44;

    readonly BinaryWriter m_file;

    public SoundRecorder(string path)
    {
        m_file = new BinaryWriter(File.Create(path));
        m_file.Write(new byte[HeaderSize]);
        AudioMixer.Mixed += Write;
    }

    public void Dispose()
    {
        AudioMixer.Mixed -= Write;
        WriteHeader((int)m_file.BaseStream.Length - HeaderSize);
        m_file.Dispose();
    }

    void Write(ReadOnlySpan<float> block)
    {
        foreach (float sample in block) m_file.Write((short)(sample * short.MaxValue));
    }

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
