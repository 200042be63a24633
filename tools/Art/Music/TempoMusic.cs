namespace Art.Music;

/// <summary>The spin board's fairground groove, and the same one in a hurry while the light runs round.</summary>
static class TempoMusic
{
    const int Lead = 0, Steel = 1, Guitar = 2, Bass = 3, Brass = 4, Bells = 5;

    static readonly (string Chord, string Tune)[] s_bars =
    [
        ("G", "G5 .5  G5 .25  A5 .25  B5 .5  D6 .5  B5 .5  A5 .5  G5 1"),
        ("Em", "E5 .5  G5 .5  B5 .5  A5 .5  G5 .5  E5 .5  G5 1"),
        ("C", "C5 .5  E5 .5  G5 .5  C6 .5  B5 .5  G5 .5  E5 1"),
        ("D", "D5 .5  F#5 .5  A5 .5  D6 .5  C6 .5  B5 .5  A5 1"),
        ("G", "G5 .5  G5 .25  A5 .25  B5 .5  D6 .5  E6 .5  D6 .5  B5 1"),
        ("Em", "G5 .5  B5 .5  E6 .5  D6 .5  B5 .5  A5 .5  G5 1"),
        ("C", "E5 .5  G5 .5  C6 .5  E6 .5  D6 .5  C6 .5  G5 1"),
        ("D", "A5 .25  B5 .25  C6 .5  D6 .5  - .5  A5 .5  F#5 .5  D5 1"),
    ];

    public static void Write()
    {
        Write("push_the_tempo_loop", 126, hurried: false);
        Write("push_the_tempo_spin", 150, hurried: true);
    }

    static void Write(string name, int beatsPerMinute, bool hurried)
    {
        var midi = new Midi(beatsPerMinute)
            .Instrument(Lead, hurried ? Sounds.Xylophone : Sounds.Marimba, 116, 56).Instrument(Steel, Sounds.SteelDrum, 78, 86)
            .Instrument(Guitar, Sounds.MutedGuitar, 84, 36).Instrument(Bass, Sounds.PluckedBass, 96)
            .Instrument(Brass, Sounds.Brass, 70, 76).Instrument(Bells, Sounds.Glockenspiel, 56, 92);
        Orchestra.WriteLoop(name, midi, s_bars.Length * 4, start =>
        {
            for (int i = 0; i < s_bars.Length; i++)
            {
                Groove(midi, start + i * 4, Score.Chord(s_bars[i].Chord), hurried);
                if (hurried) Run(midi, start + i * 4, Score.Chord(s_bars[i].Chord), i);
                else Song(midi, start + i * 4, s_bars[i].Tune, i);
            }
        });
    }

    static void Song(Midi midi, double bar, string tune, int number)
    {
        midi.Tune(Lead, bar, tune, 92);
        midi.Tune(Steel, bar, tune, 66);
        if (number >= 4) midi.Tune(Bells, bar, tune, 56, 12);
    }

    /// <summary>Sixteen quick notes a bar, climbing towards the end of each four bars.</summary>
    static void Run(Midi midi, double bar, int[] chord, int number)
    {
        int lift = number % 4 >= 2 ? 12 : 0;
        int[] order = [1, 2, 3, 2];
        for (int i = 0; i < 16; i++)
        {
            int key = chord[order[i % 4]] + 12 + (i >= 8 ? lift : 0);
            midi.Note(Lead, bar + i * .25, .22, key, i % 4 == 0 ? 98 : 74);
        }
        for (int i = 0; i < 4; i++) midi.Note(Steel, bar + i + .5, .4, chord[1 + i % 3] + 12, 76);
        if (number % 4 == 3) midi.Beat(bar, Drum.Snare, 66, "xxxxxxxxXxXxXXXX");
    }

    static void Groove(Midi midi, double bar, int[] chord, bool hurried)
    {
        for (int i = 0; i < 8; i++) midi.Note(Bass, bar + i * .5, .4, chord[0] + (i % 2 == 0 ? 0 : 12), i % 2 == 0 ? 96 : 78);
        foreach (double beat in new[] { .5, 1.5, 2.25, 2.5, 3.5 })
        {
            foreach (int key in chord[1..]) midi.Note(Guitar, bar + beat, .18, key, 66);
        }
        foreach (double beat in hurried ? new[] { 0, 1.5, 3 } : [1.5, 3.5])
        {
            foreach (int key in chord[1..]) midi.Note(Brass, bar + beat, .3, key, 74);
        }
        midi.Beat(bar, Drum.Kick, 92, "X.X.X.X.");
        midi.Beat(bar, Drum.Clap, 74, "..X...X.");
        midi.Beat(bar, Drum.HiHat, 56, hurried ? "xxXxxxXxxxXxxxXx" : ".X.X.X.X");
        midi.Beat(bar, Drum.Shaker, 58, "xxXxxxXxxxXxxxXx");
    }
}
