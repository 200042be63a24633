namespace Art.Sound;

/// <summary>Toys that are hit, fall and break. Several takes of each, as they are heard again and again; most of all blocks.</summary>
static class HitSounds
{
    /// <summary>How large blocks sound, from a cube to a beam of five and more.</summary>
    static readonly double[] s_blocks = [1, 1.18, 1.37, 1.6, 1.85];

    /// <summary>How large a toy sounds in each take.</summary>
    static readonly double[] s_takes = [1, 1.06, .94, 1.1, .97, 1.03];

    const int OtherTakes = 3;

    public static void Write()
    {
        for (int i = 1; i <= s_takes.Length; i++)
        {
            for (int length = 1; length <= s_blocks.Length; length++)
            {
                double block = s_blocks[length - 1] * s_takes[i - 1];
                Hit($"hit-block-{length}-{i}", .35, i, s => s.Block(0, block));
                Break($"break-block-{length}-{i}", .55, i, s => BreakBlock(s, block));
            }
        }
        for (int i = 1; i <= OtherTakes; i++)
        {
            double size = s_takes[i - 1], piece = size * size;
            Hit($"hit-wood-{i}", .35, i, s => s.Wood(0, size));
            Hit($"hit-tin-{i}", .4, i, s => s.Tin(0, size));
            Hit($"hit-glass-{i}", .4, i, s => s.Glass(0, size));
            Hit($"hit-stone-{i}", .35, i, s => s.Stone(0, size));
            Hit($"hit-ice-{i}", .35, i, s => s.Ice(0, size), -2.5);
            Hit($"hit-card-{i}", .35, i, s => s.Card(0, size), -2.5);
            Hit($"hit-table-{i}", .45, i, s => s.Wood(0, size * 1.9).Noise(0, 500, .06, 1.5));
            Hit($"hit-rubber-{i}", .4, i, s => s.Tone(0, 170 / size, 330 / size, .05, .26, 1)
                .Tone(0, 340 / size, 660 / size, .05, .17, 1).Noise(0, 1300, .025, 1.6));

            Break($"break-jar-{i}", 1, i, s =>
                Splinter(s, 20 + i * 4, .85 * piece).Noise(.03, 900, 320, .06, 1, .16, 2).Tone(.03, 260 / piece, 110 / piece, .05, .14, .8));
            Break($"break-ice-{i}", .9, i, s => s.Ice(0, 1.3 * piece, 1.3).Noise(0, 2800 / piece, .09, 2)
                .Shower(.03, .5, 16, (at, force) => s.Ice(at, s.Between(.35, .8) * piece, force * .35)));
            Break($"break-box-{i}", .6, i, s => s.Card(0, 1.2 * piece, 1.2).Noise(0, 1900 / piece, 700 / piece, .1, 1.2, .2, 2)
                .Shower(.02, .3, 7, (at, force) => s.Card(at, s.Between(.5, .9) * piece, force * .4)));
            Break($"break-wood-{i}", .7, i, s => s.Wood(0, 1.5 * piece, 1.2).Noise(0, 1700 / piece, .08, 2)
                .Shower(.02, .4, 9, (at, force) => s.Wood(at, s.Between(.5, 1.1) * piece, force * .45)));
            Break($"break-stone-{i}", .8, i, s => s.Stone(0, 1.5 * piece, 1.3).Noise(0, 900 / piece, 250 / piece, .2, 1.3, .4, 2)
                .Shower(.04, .5, 12, (at, force) => s.Stone(at, s.Between(.4, .9) * piece, force * .4)));
            Break($"clatter-{i}", .9, i, Clatter);
        }
    }

    /// <summary>Shattering glass, made of many small bell tones.</summary>
    public static Synth Splinter(Synth synth, int pieces, double size) => synth
        .Glass(0, 1.1 * size, 1)
        .Noise(0, 5200, .07, 1.5)
        .Shower(.015, .55, pieces, (at, force) => synth.Glass(at, synth.Between(.4, .95) * size, force * .4));

    /// <summary>Cracks open with a pop, and its walls fall about.</summary>
    static Synth BreakBlock(Synth synth, double size) => synth
        .Block(0, size * 1.15, 1.1)
        .Tone(0, 300 / size, 640 / size, .03, .1, .7)
        .Noise(0, 1900, 800, .07, 1.2, .13, 2)
        .Shower(.04, .32, 5 + (int)(size * 3), (at, force) => synth.Block(at, size * synth.Between(.5, .8), force * .35));

    /// <summary>A can that bounces and rolls to rest: ever sooner, ever softer.</summary>
    static Synth Clatter(Synth synth)
    {
        double at = 0, wait = synth.Between(.15, .19), force = 1;
        while (force > .08)
        {
            synth.Tin(at, synth.Between(.92, 1.12), force);
            at += wait;
            wait *= .72;
            force *= .66;
        }
        return synth;
    }

    static void Hit(string name, double seconds, int seed, Func<Synth, Synth> make, double peakDb = -4) =>
        SoundFile.WriteEffect(name, make(new Synth(seconds, seed)).Room(.12, .2), peakDb);

    static void Break(string name, double seconds, int seed, Func<Synth, Synth> make) =>
        SoundFile.WriteEffect(name, make(new Synth(seconds, seed + 10)).Room(.2), -3);
}
