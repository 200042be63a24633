/*
 * Turns five written pieces into looping music. Write takes each Song in turn, sets up a Midi with
 * its tempo and instruments, and has Orchestra lay down the bars; Bar reads the chord and tune of
 * one bar and calls Accompany, then Drums or Fill. The place of a bar in its list decides who
 * plays: the lead alone, the lead with the second voice, or the quiet part. Positions and lengths
 * count in beats, four to a bar.
 */
namespace Art.Music;

/// <summary>
/// Calm enough to aim by: short phrases with rests, over plucked chords. Each arena has a piece of its own, of eight bars by one
/// voice, eight by two, and eight without drums.
/// </summary>
static class ArenaMusic
{
    /// <summary>
    /// These numbers tie an instrument set in Write to the notes that Bar and Accompany send to it,
    /// so they must stay distinct. Second and Solo play the same sound, one as a companion and one
    /// as the only melody.
    /// </summary>
    const int Lead = 0, Second = 1, Pluck = 2, Strum = 3, Bass = 4, Pad = 5, Solo = 6;

    /// <summary>Bars of a part. The last one has a fill in place of the drums.</summary>
    const int Part = 8;

    /// <summary>
    /// A piece is written only if it is listed here, so a new Song needs its own call.
    /// </summary>
    public static void Write()
    {
        Write(Beach);
        Write(Forest);
        Write(Meadow);
        Write(Water);
        Write(Desert);
    }

    /// <summary>F major: a kalimba over marimba and guitar. Also for arenas without a piece of their own.</summary>
    static Song Beach => new("gameplay", 100, Sounds.Kalimba, Sounds.Flute, Sounds.Marimba, Sounds.Guitar)
    {
        Kick = "X....X..",
        Shaker = "xxXxxxXx",
        Accent = (Drum.WoodBlock, "......x."),
        Bars =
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
            ("Bb", "F5 2  D5 2"),
            ("F", "A5 1  C6 1  A5 2"),
            ("Gm", "G5 2  Bb5 2"),
            ("Dm", "A5 3  - 1"),
            ("Bb", "D5 1  F5 1  Bb5 2"),
            ("F", "C6 2  A5 2"),
            ("Gm", "Bb5 1  A5 1  G5 2"),
            ("C", "E5 1  G5 1  C5 1  - 1"),
        ],
    };

    /// <summary>D minor: a flute among harps, with soft hand drums.</summary>
    static Song Forest => new("forest", 92, Sounds.Flute, Sounds.Kalimba, Sounds.Harp, Sounds.Harp)
    {
        Kick = "X.......",
        Shaker = "..x...x.",
        Accent = (Drum.LowConga, "x..x..x."),
        Bars =
        [
            ("Dm", "D5 1.5  E5 .5  F5 1  A5 1"),
            ("Dm", "G5 .5  F5 .5  E5 1  D5 1  - 1"),
            ("Bb", "D5 1  F5 1  Bb5 1.5  A5 .5"),
            ("F", "A5 2  - 2"),
            ("Gm", "G5 1  Bb5 .5  A5 .5  G5 1  D5 1"),
            ("Dm", "F5 1.5  E5 .5  D5 1  - 1"),
            ("Am", "E5 1  C5 1  A4 1  C5 1"),
            ("Dm", "D5 3  - 1"),
            ("Bb", "F5 .5  Bb5 .5  D6 1  C6 .5  Bb5 .5  F5 1"),
            ("C", "E5 .5  G5 .5  C6 1.5  - .5  G5 1"),
            ("Am", "A5 1  C6 .5  A5 .5  E5 1  A5 1"),
            ("Dm", "F5 1  E5 .5  D5 2  - .5"),
            ("Gm", "Bb5 1  A5 .5  G5 .5  F5 1  D5 1"),
            ("C", "E5 1  G5 1  C6 1  Bb5 1"),
            ("F", "A5 1.5  G5 .5  F5 1  C5 1"),
            ("A7", "C#5 1  E5 1  A5 1.5  - .5"),
            ("Dm", "- 1  A5 1  D6 2"),
            ("Bb", "- 1  F5 1  Bb5 2"),
            ("F", "- 1  C5 1  A5 2"),
            ("C", "G5 2  E5 2"),
            ("Gm", "- 1  D5 1  Bb5 2"),
            ("Dm", "A5 1  F5 1  D5 2"),
            ("Gm", "G5 1  A5 1  Bb5 2"),
            ("A7", "A5 2  E5 1  C#5 1"),
        ],
    };

    /// <summary>C major: a clarinet that strolls over plucked strings.</summary>
    static Song Meadow => new("meadow", 108, Sounds.Clarinet, Sounds.Marimba, Sounds.Pizzicato, Sounds.Pizzicato)
    {
        Kick = "X...X...",
        Shaker = "x.Xxx.Xx",
        Accent = (Drum.Stick, "..x...x."),
        Bars =
        [
            ("C", "G4 .5  C5 .5  E5 1  D5 .5  C5 .5  E5 1"),
            ("G", "D5 .5  E5 .5  D5 .5  B4 .5  G4 1  - 1"),
            ("Am", "A4 .5  C5 .5  E5 1  D5 .5  C5 .5  A4 1"),
            ("F", "C5 1  A4 1  - 2"),
            ("C", "G4 .5  C5 .5  E5 1  G5 .5  E5 .5  C5 1"),
            ("Em", "B4 .5  E5 .5  G5 1  F#5 .5  E5 .5  B4 1"),
            ("F", "A4 .5  C5 .5  F5 1  E5 .5  D5 .5  C5 1"),
            ("G", "D5 1  B4 .5  D5 .5  G5 1  - 1"),
            ("F", "A5 1  G5 .5  F5 .5  E5 1  C5 1"),
            ("C", "G5 1.5  E5 .5  C5 1  - 1"),
            ("Dm", "F5 1  E5 .5  D5 .5  F5 1  A5 1"),
            ("G", "G5 1.5  F5 .5  D5 1  - 1"),
            ("Am", "C6 1  B5 .5  A5 .5  E5 1  A5 1"),
            ("F", "A5 1  G5 .5  F5 .5  C5 1  F5 1"),
            ("Dm", "D5 .5  F5 .5  A5 1  G5 .5  F5 .5  D5 1"),
            ("G7", "B4 .5  D5 .5  F5 .5  G5 .5  - 2"),
            ("Am", "E5 2  C5 2"),
            ("Em", "B4 2  G4 2"),
            ("F", "A4 1  C5 1  F5 2"),
            ("C", "E5 3  - 1"),
            ("Am", "E5 1  A5 1  C6 2"),
            ("Em", "B5 2  G5 2"),
            ("F", "A5 1  G5 1  F5 1  C5 1"),
            ("G", "D5 1  E5 .5  F5 .5  G5 1  - 1"),
        ],
    };

    /// <summary>G major with an F in it: a steel drum that sways like the boats.</summary>
    static Song Water => new("water", 104, Sounds.SteelDrum, Sounds.Marimba, Sounds.Marimba, Sounds.Guitar)
    {
        Kick = "X..X..X.",
        Shaker = "xxXxxxXx",
        Accent = (Drum.HighConga, "..x..x.x"),
        Bars =
        [
            ("G", "G5 1  G5 .5  B5 1  A5 .5  G5 1"),
            ("F", "A5 1  A5 .5  C6 1  A5 .5  F5 1"),
            ("C", "G5 1  G5 .5  E5 1  G5 .5  C5 1"),
            ("G", "D5 1.5  B4 .5  D5 1  - 1"),
            ("G", "G5 1  G5 .5  B5 1  D6 .5  B5 1"),
            ("F", "C6 1  A5 .5  F5 1  A5 .5  C6 1"),
            ("C", "C6 1  G5 .5  E5 1  G5 .5  E5 1"),
            ("Dm", "F5 .5  A5 .5  D5 1  - 2"),
            ("C", "E5 1.5  G5 1.5  C6 1"),
            ("G", "B5 1.5  G5 1.5  D5 1"),
            ("Am", "C6 1.5  A5 1.5  E5 1"),
            ("Em", "G5 1.5  E5 1.5  B4 1"),
            ("C", "E5 .5  G5 .5  C6 1  A5 .5  G5 .5  E5 1"),
            ("G", "D5 .5  G5 .5  B5 1  A5 .5  G5 .5  D5 1"),
            ("F", "F5 .5  A5 .5  C6 1  A5 .5  G5 .5  F5 1"),
            ("Dm", "A5 1  F5 1  D5 1  - 1"),
            ("G", "D5 2  G5 2"),
            ("Em", "B5 2  G5 2"),
            ("C", "E5 2  G5 2"),
            ("G", "D5 3  - 1"),
            ("Em", "E5 1  G5 1  B5 2"),
            ("C", "C6 2  G5 2"),
            ("F", "A5 2  C6 2"),
            ("Dm", "A5 1  G5 1  F5 1  D5 1"),
        ],
    };

    /// <summary>A minor: a muted guitar that trots along, answered by a clarinet.</summary>
    static Song Desert => new("desert", 96, Sounds.MutedGuitar, Sounds.Clarinet, Sounds.Guitar, Sounds.MutedGuitar)
    {
        Kick = "X...X...",
        Shaker = "x.xxx.xx",
        Accent = (Drum.LowConga, "...x..xx"),
        Bars =
        [
            ("Am", "A4 .5  C5 .5  E5 1  D5 .5  C5 .5  A4 1"),
            ("Am", "E5 1.5  D5 .5  C5 1  - 1"),
            ("Dm", "D5 .5  F5 .5  A5 1  G5 .5  F5 .5  D5 1"),
            ("Am", "E5 2  - 2"),
            ("F", "C5 .5  F5 .5  A5 1  G5 .5  F5 .5  C5 1"),
            ("G", "D5 .5  G5 .5  B5 1  A5 .5  G5 .5  D5 1"),
            ("Am", "C5 1  B4 .5  A4 1.5  - 1"),
            ("E7", "G#4 .5  B4 .5  D5 1  E5 1  - 1"),
            ("F", "A5 1.5  G5 .5  F5 1  C5 1"),
            ("C", "G5 1.5  E5 .5  C5 1  - 1"),
            ("G", "B5 1  A5 .5  G5 .5  D5 1  G5 1"),
            ("Am", "E5 1.5  C5 .5  A4 1  - 1"),
            ("F", "A5 1  C6 .5  A5 .5  F5 1  A5 1"),
            ("C", "G5 1  C6 .5  G5 .5  E5 1  G5 1"),
            ("Dm", "F5 1  E5 .5  D5 .5  A4 1  D5 1"),
            ("E7", "E5 1  D5 .5  B4 .5  G#4 1  - 1"),
            ("Am", "A4 1  E5 3"),
            ("F", "A4 1  F5 3"),
            ("Dm", "D5 1  A5 3"),
            ("Am", "E5 3  - 1"),
            ("Dm", "F5 2  D5 2"),
            ("Am", "C5 2  E5 2"),
            ("F", "A5 1  G5 1  F5 2"),
            ("E7", "E5 2  B4 1  G#4 1"),
        ],
    };

    static void Write(Song song)
    {
        // Solo repeats song.Second, but with the volume from VolumeOf in place of 66, because it
        // carries the tune alone in the quiet part.
        var midi = new Midi(song.Tempo)
            .Instrument(Lead, song.Lead, VolumeOf(song.Lead), 56).Instrument(Second, song.Second, 66, 74)
            .Instrument(Pluck, song.Pluck, 88, 82).Instrument(Strum, song.Strum, 84, 38)
            .Instrument(Bass, Sounds.Bass, 68).Instrument(Pad, Sounds.Pad, 46)
            .Instrument(Solo, song.Second, VolumeOf(song.Second), 64);
        Orchestra.WriteLoop(song.Name, midi, song.Bars.Length * 4, start =>
        {
            // Bars count from the start that is passed in, not from beat 0: the bar with index 3
            // begins at start + 12.
            for (int i = 0; i < song.Bars.Length; i++) Bar(midi, start + i * 4, i, song);
        });
    }

    /// <summary>Winds hold their notes, and so sound louder than what is plucked or struck.</summary>
    static int VolumeOf(Sounds voice) => voice switch
    {
        Sounds.Flute or Sounds.Clarinet => 80,
        Sounds.SteelDrum => 96,
        _ => 122,
    };

    /// <summary>
    /// Writes one bar according to its place in the piece. number counts from 0, and number / Part
    /// picks the part: 0 to 7 for the lead alone, 8 to 15 with the second voice, 16 to 23 quiet.
    /// </summary>
    static void Bar(Midi midi, double bar, int number, Song song)
    {
        var (name, tune) = song.Bars[number];
        // Accompany gives entry 0 to the bass and entries 1 to 3 to the plucked pattern, so a
        // chord needs at least four entries, or the index fails.
        int[] chord = Score.Chord(name);
        bool isQuiet = number / Part == 2;
        midi.Tune(isQuiet ? Solo : Lead, bar, tune, 92);
        // The second voice doubles the lead's tune and has none of its own, so a change in Bars
        // reaches both.
        if (number / Part == 1) midi.Tune(Second, bar, tune, 66);

        Accompany(midi, bar, chord, isQuiet);
        // The fill is checked first, so bars 7, 15 and 23 get it, the last one too although its
        // part is quiet; that bar leads back to the start of the loop.
        if (number % Part == Part - 1) Fill(midi, bar);
        else if (!isQuiet) Drums(midi, bar, song);
    }

    static void Accompany(Midi midi, double bar, int[] chord, bool isQuiet)
    {
        // Indices into the chord, one for each half beat. Entry 0 is left out because the bass
        // plays it.
        int[] order = [1, 3, 2, 3, 1, 3, 2, 3];
        // Notes start .5 apart, so a length of .4 leaves a gap between them and .9 lets them ring
        // into the next. The first and fifth, on beats 0 and 2, get 70 as an accent.
        for (int i = 0; i < order.Length; i++) midi.Note(Pluck, bar + i * .5, isQuiet ? .9 : .4, chord[order[i]], i % 4 == 0 ? 70 : 54);
        // Ending at 3.95 releases the pad just before the next bar starts its own chord.
        foreach (int key in chord[1..]) midi.Note(Pad, bar, 3.95, key, isQuiet ? 76 : 58);
        // In a quiet bar the root holds nearly to the end; otherwise it stops at 1.4 to make room
        // for the note at 1.5.
        midi.Note(Bass, bar, isQuiet ? 3.8 : 1.4, chord[0], 88);
        if (isQuiet) return;
        // Seven semitones above the root is its fifth, which leads back to the root on beat 2; it
        // ends at 1.9, before that note begins.
        midi.Note(Bass, bar + 1.5, .4, chord[0] + 7, 70).Note(Bass, bar + 2, 1.3, chord[0], 82);
        foreach (double beat in new[] { 1.0, 2.5, 3.0 })
        {
            // The chord's notes start .02 apart, as under a hand crossing the strings: on beat 1
            // they fall at 1.02, 1.04 and 1.06.
            for (int i = 1; i < chord.Length; i++) midi.Note(Strum, bar + beat + i * .02, .4, chord[i], 56);
        }
    }

    static void Drums(Midi midi, double bar, Song song)
    {
        midi.Beat(bar, Drum.Shaker, 60, song.Shaker);
        midi.Beat(bar, Drum.Kick, 44, song.Kick);
        midi.Beat(bar, song.Accent.Drum, 50, song.Accent.Pattern);
    }

    /// <summary>Leads from one part to the next.</summary>
    static void Fill(Midi midi, double bar)
    {
        // The shaker closes its gaps after the first quarter of the pattern; the high conga plays
        // in the third quarter and hands over to the low conga in the last.
        midi.Beat(bar, Drum.Shaker, 60, "x.x.xxxxXxXxXXXX");
        midi.Beat(bar, Drum.HighConga, 62, "........x.xX....");
        midi.Beat(bar, Drum.LowConga, 62, "............X.xX");
    }

    /// <summary>
    /// Holds what differs between pieces; the bass and pad sounds and the layout of the parts are
    /// common to all and set in Write and Bar.
    /// </summary>
    sealed record Song(string Name, double Tempo, Sounds Lead, Sounds Second, Sounds Pluck, Sounds Strum)
    {
        public required string Kick { get; init; }

        public required string Shaker { get; init; }

        /// <summary>
        /// Here the song chooses the drum as well as the pattern, while Drums fixes the drum for
        /// Kick and Shaker.
        /// </summary>
        public required (int Drum, string Pattern) Accent { get; init; }

        /// <summary>
        /// Order matters, since the index sets the part, and the three parts take 24 entries. A
        /// tune pairs notes or rests with lengths that add up to 4, as in 1.5 + 2.5, because the
        /// next bar starts 4 beats later.
        /// </summary>
        public required (string Chord, string Tune)[] Bars { get; init; }
    }
}
