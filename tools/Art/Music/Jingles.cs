namespace Art.Music;

/// <summary>A level won, a level lost, a gift opened.</summary>
static class Jingles
{
    public static void Write()
    {
        Win();
        Lose();
        Gift();
    }

    /// <summary>A fanfare: G C E G and a held chord, with bells falling over it like confetti.</summary>
    static void Win()
    {
        const int brass = 0, bells = 1, marimba = 2, strings = 3, timpani = 4;
        const string call = "G4 .3333  C5 .3333  E5 .3334  G5 .6667  E5 .3333  C6 2.2";
        var midi = new Midi(132)
            .Instrument(brass, Sounds.Brass, 92).Instrument(bells, Sounds.Glockenspiel, 104, 80)
            .Instrument(marimba, Sounds.Marimba, 100, 48).Instrument(strings, Sounds.Strings, 78)
            .Instrument(timpani, Sounds.Timpani, 108);
        midi.Tune(brass, 0, call, 100, -12);
        midi.Tune(marimba, 0, call, 104);
        midi.Tune(bells, 0, call, 84, 12);
        foreach (int key in new[] { 48, 60, 64, 67, 72 }) midi.Note(strings, 2, 2.1, key, 92).Note(brass, 2, 1.9, key, 84);
        midi.Note(timpani, 0, .5, 43, 84).Note(timpani, 2, 1, 36, 112);
        midi.Note(Midi.Drums, 0, .3, Drum.Snare, 60).Note(Midi.Drums, 1, .3, Drum.Snare, 78)
            .Note(Midi.Drums, 2, 2, Drum.Cymbal, 92);
        midi.Tune(bells, 2.15, "C6 .16  E6 .16  G6 .16  C7 .16  E7 .16  G7 .6", 66);
        Orchestra.WriteJingle("win", midi, 3.4);
    }

    /// <summary>A shrug rather than a defeat: three steps down, and a soft chord that invites another try.</summary>
    static void Lose()
    {
        const int clarinet = 0, marimba = 1, plucked = 2, pad = 3;
        const string sigh = "G4 .5  F#4 .5  F4 .5  E4 1.6";
        var midi = new Midi(112)
            .Instrument(clarinet, Sounds.Clarinet, 92, 56).Instrument(marimba, Sounds.Marimba, 108, 74)
            .Instrument(plucked, Sounds.Pizzicato, 104, 48).Instrument(pad, Sounds.Strings, 62);
        midi.Tune(clarinet, 0, sigh, 84);
        midi.Tune(marimba, 0, sigh, 92);
        midi.Tune(plucked, 0, "C3 .5  B2 .5  Bb2 .5  A2 1", 92);
        foreach (int key in new[] { 57, 60, 64, 67 }) midi.Note(pad, 1.5, 1.7, key, 66);
        midi.Tune(marimba, 2.5, "C5 .25  E5 .8", 66);
        Orchestra.WriteJingle("lose", midi, 2.8);
    }

    /// <summary>A harp runs up, the lid springs open, bells ring out.</summary>
    static void Gift()
    {
        const int harp = 0, bells = 1, marimba = 2, strings = 3;
        var midi = new Midi(120)
            .Instrument(harp, Sounds.Harp, 116, 52).Instrument(bells, Sounds.Glockenspiel, 100, 80)
            .Instrument(marimba, Sounds.Marimba, 104, 60).Instrument(strings, Sounds.Strings, 76);
        int[] run = [55, 57, 60, 62, 64, 67, 69, 72, 74, 76, 79, 81, 84];
        for (int i = 0; i < run.Length; i++) midi.Note(harp, i * .085, 1.2, run[i], 62 + i * 3);
        midi.Tune(bells, 1.25, "G6 .25  C7 .25  E7 1.6", 84);
        midi.Tune(marimba, 1.25, "G5 .25  C6 .25  E6 .8", 92);
        foreach (int key in new[] { 48, 60, 64, 67, 74 }) midi.Note(strings, 1.25, 2.2, key, 78);
        midi.Note(Midi.Drums, 1.25, 1.5, Drum.Triangle, 70);
        Orchestra.WriteJingle("gift", midi, 2.9);
    }
}
