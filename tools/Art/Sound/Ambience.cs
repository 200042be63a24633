namespace Art.Sound;

/// <summary>What is heard of the arenas themselves: loops that are barely there.</summary>
static class Ambience
{
    const double Length = 16, Tail = 8;

    public static void Write()
    {
        Save("waves", 1, s =>
        {
            foreach (double at in new[] { 0, 5.6, 10.4 }) Wave(s, at, s.Between(.7, 1));
        });
        Save("wind", 2, s =>
        {
            for (int i = 0; i < 8; i++) Gust(s, i * 2, s.Between(500, 900));
            foreach (double at in new[] { 2.3, 2.7, 9.1, 13.2, 13.5 }) Chirp(s, at, s.Between(1900, 2500));
        });
        Save("desert-wind", 3, s =>
        {
            for (int i = 0; i < 8; i++) Gust(s, i * 2, s.Between(260, 480));
        });
    }

    static void Save(string name, int seed, Action<Synth> make)
    {
        var synth = new Synth(Length + Tail, seed);
        make(synth);
        SoundFile.WriteLoop(name, synth, Length, -6);
    }

    /// <summary>Rolls up the sand, and hisses back.</summary>
    static void Wave(Synth synth, double at, double force) => synth
        .Noise(at, 300, 900, 1.2, 1.3, 6, force, 1.6)
        .Noise(at + 1.4, 1500, 2400, 1.5, 1, 5, force * .35, .9);

    static void Gust(Synth synth, double at, double pitch) =>
        synth.Noise(at, pitch * .8, pitch * 1.2, 1.5, .7, 7.5, synth.Between(.5, 1), 2.5);

    /// <summary>A small bird, far away.</summary>
    static void Chirp(Synth synth, double at, double pitch)
    {
        for (int i = 0; i < 3; i++) synth.Tone(at + i * .09, pitch, pitch * 1.25, .03, .07, .05, .01);
    }
}
