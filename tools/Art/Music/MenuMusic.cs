namespace Art.Music;

/// <summary>A morning on the beach: marimba and steel drum over a strummed guitar.</summary>
static class MenuMusic
{
    const int Marimba = 0, Steel = 1, Guitar = 2, Bass = 3, Bells = 4, Pad = 5;

    static readonly (string Chord, string Tune)[] s_bars =
    [
        ("C", "E5 1  G5 .5  A5 1  G5 .5  E5 1"),
        ("Am", "C5 .5  D5 .5  E5 1.5  - .5  A4 .5  C5 .5"),
        ("F", "F5 1  A5 .5  G5 1  F5 .5  E5 1"),
        ("G", "D5 1.5  - .5  G5 .5  F5 .5  D5 1"),
        ("C", "E5 1  G5 .5  C6 1  B5 .5  G5 1"),
        ("Am", "A5 .5  G5 .5  E5 1.5  - .5  C5 .5  D5 .5"),
        ("F", "F5 .5  A5 .5  C6 1  B5 .5  A5 .5  G5 .5  D5 .5"),
        ("C", "E5 1  - .5  C5 1  - .5  G4 .5  C5 .5"),
        ("F", "A5 1.5  G5 .5  F5 1  A5 1"),
        ("G", "B5 1.5  A5 .5  G5 1  B5 1"),
        ("Em", "G5 .5  B5 .5  G5 1  E5 1.5  - .5"),
        ("Am", "C6 .5  B5 .5  A5 1  E5 1.5  - .5"),
        ("F", "F5 .5  G5 .5  A5 .5  C6 .5  A5 1  F5 1"),
        ("G", "G5 .5  A5 .5  B5 .5  D6 .5  B5 1  G5 1"),
        ("C", "C6 1  G5 .5  E5 1  G5 .5  C6 1"),
        ("G7", "B5 .5  A5 .5  G5 .5  F5 .5  D5 1  G4 1"),
        ("Am", "E5 1.5  C5 .5  A4 1  C5 1"),
        ("Em", "G5 1.5  E5 .5  B4 1  - 1"),
        ("F", "A5 1.5  F5 .5  C5 1  F5 1"),
        ("C", "G5 1  E5 .5  G5 1.5  - 1"),
        ("Dm", "F5 .5  A5 .5  D5 1  F5 1  A5 1"),
        ("G", "B5 1  G5 .5  D5 1.5  G5 1"),
        ("Am", "C6 1  B5 .5  A5 1  G5 .5  E5 1"),
        ("G7", "F5 .5  D5 .5  B4 1  D5 1  G4 1"),
        ("C", "E5 1  G5 .5  A5 1  G5 .5  E5 1"),
        ("Am", "C5 .5  E5 .5  A5 1.5  - .5  G5 .5  E5 .5"),
        ("F", "F5 .5  A5 .5  C6 1  A5 .5  G5 .5  F5 1"),
        ("G7", "G5 .5  F5 .5  D5 1  B4 1  G4 1"),
    ];

    public static void Write()
    {
        var midi = new Midi(120)
            .Instrument(Marimba, Sounds.Marimba, 122).Instrument(Steel, Sounds.SteelDrum, 80, 84)
            .Instrument(Guitar, Sounds.Guitar, 108, 50).Instrument(Bass, Sounds.Bass, 84)
            .Instrument(Bells, Sounds.Glockenspiel, 66, 92).Instrument(Pad, Sounds.Pad, 40);
        Orchestra.WriteLoop("main", midi, s_bars.Length * 4, start =>
        {
            for (int i = 0; i < s_bars.Length; i++) Bar(midi, start + i * 4, i, s_bars[i].Chord, s_bars[i].Tune);
        });
    }

    static void Bar(Midi midi, double bar, int number, string name, string tune)
    {
        bool second = number is >= 8 and < 16 or >= 20 and < 24;
        midi.Tune(second ? Steel : Marimba, bar, tune, second ? 92 : 90);
        midi.Tune(second ? Marimba : Steel, bar, tune, second ? 74 : 62, second ? -12 : 0);
        if (number is >= 4 and < 8 or >= 12 and < 16 or >= 24) midi.Tune(Bells, bar, tune, 58, 12);

        int[] chord = Score.Chord(name);
        Strum(midi, bar, chord[1..]);
        foreach (var (beat, length, step) in new[] { (0, 1.2, 0), (1.5, .45, 7), (2, .9, 0), (3, .45, 7), (3.5, .45, 0) })
            midi.Note(Bass, bar + beat, length, chord[0] + step, step == 0 ? 94 : 80);
        foreach (int key in chord[1..]) midi.Note(Pad, bar, 3.95, key, 58);

        midi.Beat(bar, Drum.Shaker, 78, "xXxXxXxX");
        midi.Beat(bar, Drum.Kick, 74, "X...X...");
        midi.Beat(bar, Drum.Stick, 60, "..X...X.");
        midi.Beat(bar, Drum.HighConga, 58, "...x...X");
        midi.Beat(bar, Drum.LowConga, 58, ".....X..");
    }

    /// <summary>Down and up over the strings, each a moment after the last.</summary>
    static void Strum(Midi midi, double bar, int[] chord)
    {
        foreach (var (beat, up) in new[] { (0, false), (1, false), (1.5, true), (2.5, true), (3, false), (3.5, true) })
        {
            int[] strings = [.. chord, chord[0] + 12];
            if (up) Array.Reverse(strings);
            for (int i = 0; i < strings.Length; i++)
                midi.Note(Guitar, bar + beat + i * .022, .42, strings[i], (up ? 58 : 74) - i * 4);
        }
    }
}
