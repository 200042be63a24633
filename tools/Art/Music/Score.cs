using System.Globalization;

namespace Art.Music;

/// <summary>
/// A text notation for tunes and chords: "E5 1 G5 .5 - .5" is a note of a beat, one of half a beat and a rest of half a beat.
/// </summary>
static class Score
{
    const string Names = "C D EF G A B";

    public static void Tune(this Midi midi, int channel, double beat, string tune, int force, int transpose = 0)
    {
        string[] words = tune.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        for (int i = 0; i < words.Length; i += 2)
        {
            double beats = double.Parse(words[i + 1], CultureInfo.InvariantCulture);
            int accent = beat % 1 == 0 ? 8 : 0;
            if (words[i] != "-") midi.Note(channel, beat, beats * .94, Key(words[i]) + transpose, force + accent);
            beat += beats;
        }
    }

    /// <summary>A pattern of hits over one bar: 'X' strong, 'x' soft, '.' none.</summary>
    public static void Beat(this Midi midi, double bar, int drum, int force, string pattern)
    {
        for (int i = 0; i < pattern.Length; i++)
        {
            if (pattern[i] == '.') continue;
            midi.Note(Midi.Drums, bar + i * 4.0 / pattern.Length, .2, drum, pattern[i] == 'X' ? force : force * 2 / 3);
        }
    }

    /// <summary>The MIDI note number of a name such as "F#5" or "Bb4"; C4 is 60.</summary>
    public static int Key(string note) => Step(note[..^1]) + (note[^1] - '0' + 1) * 12;

    /// <summary>The MIDI notes of "C", "Am" or "G7" from the bass up, close together around middle C.</summary>
    public static int[] Chord(string name)
    {
        int root = Step(name.TrimEnd('m', '7'));
        int third = name.Contains('m') ? 3 : 4;
        int[] steps = name.EndsWith('7') ? [0, third, 7, 10] : [0, third, 7];
        return [Within(33, root), .. steps.Select(step => Within(55, root + step)).Order()];
    }

    /// <summary>The MIDI note of this pitch class in the octave that starts at the given lowest note.</summary>
    static int Within(int lowest, int step) => lowest + (step - lowest % 12 + 12) % 12;

    static int Step(string name) => Names.IndexOf(name[0]) + name[1..].Sum(sign => sign == '#' ? 1 : -1);
}
