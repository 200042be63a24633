namespace Art.Music;

/// <summary>What the music makes way for: one tune for each kind of great moment, so that a player knows it without looking.</summary>
static class Jingles
{
    public static void Write()
    {
        Win();
        Lose();
        Gift();
        Prizes();
        Goods();
        Promotion();
        NewPlace();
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

    /// <summary>An event hands over what was won: the fairground's band plays a flourish.</summary>
    static void Prizes()
    {
        const int steel = 0, marimba = 1, brass = 2, bass = 3;
        const string flourish = "G5 .25  A5 .25  G5 .25  E5 .25  C5 .5  E5 .5  G5 .5  C6 1.6";
        var midi = new Midi(138)
            .Instrument(steel, Sounds.SteelDrum, 104, 76).Instrument(marimba, Sounds.Marimba, 110, 50)
            .Instrument(brass, Sounds.Brass, 78).Instrument(bass, Sounds.PluckedBass, 88);
        midi.Tune(steel, 0, flourish, 92);
        midi.Tune(marimba, 0, flourish, 100);
        midi.Tune(bass, 0, "C3 .5  - .5  G2 .5  - .5  B2 .5  C3 1.2", 92);
        foreach (double beat in new[] { 1, 1.5, 2 })
            foreach (int key in new[] { 55, 60, 64 }) midi.Note(brass, beat, .2, key, 74);
        foreach (int key in new[] { 55, 60, 64, 67 }) midi.Note(brass, 2.5, 1.5, key, 84);
        midi.Beat(0, Drum.Snare, 58, "xxxxX.X.X.......");
        midi.Note(Midi.Drums, 2.5, 1.5, Drum.Cymbal, 72);
        Orchestra.WriteJingle("prizes", midi, 2.5);
    }

    /// <summary>What was bought is the player's now: a few light steps to the counter, and its bell.</summary>
    static void Goods()
    {
        const int plucked = 0, marimba = 1, bells = 2, guitar = 3;
        const string steps = "E5 .25  G5 .25  A5 .25  B5 .25  C6 .8";
        var midi = new Midi(126)
            .Instrument(plucked, Sounds.Pizzicato, 112, 52).Instrument(marimba, Sounds.Marimba, 108, 72)
            .Instrument(bells, Sounds.Glockenspiel, 92, 84).Instrument(guitar, Sounds.Guitar, 108, 44);
        midi.Tune(plucked, 0, steps, 96, -12);
        midi.Tune(marimba, 0, steps, 96);
        int[] strings = [48, 55, 60, 64, 67, 72];
        for (int i = 0; i < strings.Length; i++) midi.Note(guitar, 1 + i * .03, 2, strings[i], 88);
        midi.Tune(bells, 1, "E6 .25  G6 1.4", 82);
        midi.Note(Midi.Drums, 1, 1.5, Drum.Triangle, 64);
        Orchestra.WriteJingle("goods", midi, 2.1);
    }

    /// <summary>Up into the next cup: two bugles in thirds, and a drum.</summary>
    static void Promotion()
    {
        const int first = 0, second = 1, timpani = 2, strings = 3;
        var midi = new Midi(120)
            .Instrument(first, Sounds.Brass, 100, 54).Instrument(second, Sounds.Trombone, 84, 76)
            .Instrument(timpani, Sounds.Timpani, 108).Instrument(strings, Sounds.Strings, 74);
        midi.Tune(first, 0, "G4 .25  G4 .25  C5 .5  G4 .25  C5 .25  E5 .5  G5 1.9", 100);
        midi.Tune(second, 0, "E4 .25  E4 .25  G4 .5  E4 .25  G4 .25  C5 .5  E5 1.9", 88);
        foreach (int key in new[] { 48, 55, 60, 64 }) midi.Note(strings, 2, 1.9, key, 84);
        midi.Note(timpani, 0, .5, 43, 88).Note(timpani, 1, .5, 43, 92).Note(timpani, 2, 1.2, 36, 108);
        midi.Beat(0, Drum.Snare, 56, "......xxX.......");
        midi.Note(Midi.Drums, 2, 1.8, Drum.Cymbal, 80);
        Orchestra.WriteJingle("promotion", midi, 2.7);
    }

    /// <summary>Round the headland lies a new place: a flute over a harp, from the shade into the sun.</summary>
    static void NewPlace()
    {
        const int flute = 0, harp = 1, strings = 2, bells = 3;
        var midi = new Midi(112)
            .Instrument(flute, Sounds.Flute, 108, 58).Instrument(harp, Sounds.Harp, 116, 76)
            .Instrument(strings, Sounds.Strings, 84).Instrument(bells, Sounds.Glockenspiel, 76, 84);
        midi.Tune(flute, 0, "A4 .5  C5 .5  D5 .5  F5 .5  E5 .5  G5 2", 96);
        int[] shade = [53, 57, 60, 67, 69, 72, 77, 81], sun = [48, 55, 60, 64, 67, 72, 76, 79];
        for (int i = 0; i < shade.Length; i++)
            midi.Note(harp, i * .25, 1, shade[i], 72 + i * 2).Note(harp, 2 + i * .125, 2, sun[i], 80 + i * 2);
        foreach (int key in new[] { 53, 60, 69 }) midi.Note(strings, 0, 1.95, key, 70);
        foreach (int key in new[] { 48, 60, 64, 67 }) midi.Note(strings, 2, 2.2, key, 84);
        midi.Tune(bells, 3, "G6 .25  C7 1", 70);
        Orchestra.WriteJingle("new-place", midi, 3);
    }
}
