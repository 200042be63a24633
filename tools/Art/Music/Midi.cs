namespace Art.Music;

/// <summary>Notes in beats, written as a standard MIDI file of one track.</summary>
sealed class Midi(double beatsPerMinute)
{
    public const int Drums = 9;

    const int TicksPerBeat = 480;

    readonly List<(int Tick, int Order, byte[] Data)> m_events = [];

    public double BeatsPerMinute => beatsPerMinute;

    /// <summary>Sets a channel's instrument, volume and pan, from 0 (left) to 127 (right).</summary>
    public Midi Instrument(int channel, Sounds sound, int volume, int place = 64)
    {
        Add(0, 0, 0xB0 | channel, 7, volume);
        Add(0, 0, 0xB0 | channel, 10, place);
        Add(0, 0, 0xC0 | channel, (int)sound);
        return this;
    }

    public Midi Note(int channel, double beat, double beats, int key, int force)
    {
        Add(beat, 2, 0x90 | channel, key, Math.Clamp(force, 1, 127));
        Add(beat + beats, 1, 0x80 | channel, key, 0);
        return this;
    }

    public void Save(string path)
    {
        var track = new List<byte>();
        int microseconds = (int)Math.Round(60e6 / beatsPerMinute);
        track.AddRange([0, 0xFF, 0x51, 3, (byte)(microseconds >> 16), (byte)(microseconds >> 8), (byte)microseconds]);
        int now = 0;
        foreach (var (tick, _, data) in m_events.OrderBy(e => e.Tick).ThenBy(e => e.Order))
        {
            track.AddRange(Length(tick - now));
            track.AddRange(data);
            now = tick;
        }
        track.AddRange([0, 0xFF, 0x2F, 0]);

        using var file = File.Create(path);
        file.Write([.. "MThd"u8, 0, 0, 0, 6, 0, 0, 0, 1, TicksPerBeat >> 8, TicksPerBeat & 255, .. "MTrk"u8]);
        file.Write([(byte)(track.Count >> 24), (byte)(track.Count >> 16), (byte)(track.Count >> 8), (byte)track.Count, .. track]);
    }

    void Add(double beat, int order, params int[] data) =>
        m_events.Add(((int)Math.Round(beat * TicksPerBeat), order, [.. data.Select(b => (byte)b)]));

    /// <summary>A MIDI variable-length quantity: seven bits per byte, the highest bit set on all but the last.</summary>
    static IEnumerable<byte> Length(int ticks)
    {
        for (int shift = 21; shift > 0; shift -= 7)
        {
            if (ticks >> shift > 0) yield return (byte)(ticks >> shift & 127 | 128);
        }
        yield return (byte)(ticks & 127);
    }
}
