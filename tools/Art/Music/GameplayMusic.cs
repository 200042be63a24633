namespace Art.Music;

/// <summary>Calm enough to aim by: a kalimba in short phrases with rests, over plucked marimba and bass.</summary>
static class GameplayMusic
{
    const int Kalimba = 0, Marimba = 1, Guitar = 2, Bass = 3, Flute = 4, Pad = 5;

    static readonly (string Chord, string Tune)[] s_bars =
    [
        ("F", "C5 .5  F5 .5  A5 1  G5 .5  F5 .5  D5 1"),
        ("Dm", "F5 1.5  - 2.5"),
        ("Bb", "D5 .5  F5 .5  Bb5 1  A5 .5  G5 .5  F5 1"),
        ("C", "G5 1.5  - 2.5"),
        ("F", "C5 .5  F5 .5  A5 1  C6 .5  A5 .5  G5 1"),
        ("Dm", "F5 1  D5 .5  F5 1.5  - 1"),
        ("Gm", "Bb5 1  A5 .5  G5 1.5  D5 1"),
        ("C", "E5 .5  G5 .5  C5 2  - 1"),
        ("Bb", "D6 1  C6 .5  Bb5 1.5  F5 1"),
        ("C", "E5 1  G5 .5  C6 1.5  - 1"),
        ("Am", "C6 1  A5 .5  E5 1.5  A5 1"),
        ("Dm", "F5 1  A5 .5  D5 2.5"),
        ("Gm", "Bb4 .5  D5 .5  G5 1  F5 .5  E5 .5  D5 1"),
        ("C7", "C5 .5  E5 .5  G5 1  Bb5 .5  A5 .5  G5 1"),
        ("F", "A5 1.5  F5 .5  C5 2"),
        ("C", "- 2  C5 .5  D5 .5  E5 .5  G5 .5"),
    ];

    public static void Write()
    {
        var midi = new Midi(100)
            .Instrument(Kalimba, Sounds.Kalimba, 116, 56).Instrument(Marimba, Sounds.Marimba, 84, 82)
            .Instrument(Guitar, Sounds.Guitar, 84, 38).Instrument(Bass, Sounds.Bass, 86)
            .Instrument(Flute, Sounds.Flute, 54, 74).Instrument(Pad, Sounds.Pad, 46);
        Orchestra.WriteLoop("gameplay", midi, s_bars.Length * 4, start =>
        {
            for (int i = 0; i < s_bars.Length; i++) Bar(midi, start + i * 4, i, s_bars[i].Chord, s_bars[i].Tune);
        });
    }

    static void Bar(Midi midi, double bar, int number, string name, string tune)
    {
        midi.Tune(Kalimba, bar, tune, 92);
        if (number >= 8) midi.Tune(Flute, bar, tune, 60);

        int[] chord = Score.Chord(name);
        int[] order = [1, 3, 2, 3, 1, 3, 2, 3];
        for (int i = 0; i < order.Length; i++) midi.Note(Marimba, bar + i * .5, .4, chord[order[i]], i % 4 == 0 ? 70 : 54);
        foreach (double beat in new[] { 1.0, 2.5, 3.0 })
        {
            for (int i = 1; i < chord.Length; i++) midi.Note(Guitar, bar + beat + i * .02, .4, chord[i], 56);
        }
        midi.Note(Bass, bar, 1.4, chord[0], 88).Note(Bass, bar + 1.5, .4, chord[0] + 7, 70)
            .Note(Bass, bar + 2, 1.3, chord[0], 82);
        foreach (int key in chord[1..]) midi.Note(Pad, bar, 3.95, key, 58);

        midi.Beat(bar, Drum.Shaker, 60, "xxXxxxXx");
        midi.Beat(bar, Drum.Kick, 60, "X....X..");
        midi.Beat(bar, Drum.WoodBlock, 44, number % 2 == 0 ? "......x." : "...x..x.");
    }
}
