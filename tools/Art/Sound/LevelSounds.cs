/*
 * Renders the effects of a level, such as shots, splashes, blasts and boosters, to sound files.
 * Write hands Save a name, a length, a seed, a peak and a recipe; Save runs the recipe on a new
 * Synth, adds the room's echoes and has SoundFile normalise the result. The helpers add layers to
 * the Synth they are given and return that same object, so they can be chained or called as
 * statements. Random numbers are drawn in the order of the calls, so moving a noise or a shower
 * changes what follows it.
 */
namespace Art.Sound;

/// <summary>The cannon, the boosters and everything loud or odd in a level.</summary>
static class LevelSounds
{
    public static void Write()
    {
        for (int i = 1; i <= 3; i++)
        {
            // Size divides pitches and stretches some fades, so the three takes differ in more
            // than their seed: a shot starts at 250, 223 and 281 Hz.
            double size = new[] { 1, 1.12, .89 }[i - 1];
            Save($"shot-{i}", .75, i, -2, s => Shot(s, size));
            Save($"splash-small-{i}", .5, i, -5, s => Splash(s, .6 * size, 6 + i));
            Save($"splash-{i}", .8, i, -4, s => Splash(s, size, 11 + i * 2));
            Save($"splash-large-{i}", 1.1, i, -3, s => Splash(s, 1.5 * size, 18 + i * 3).Tone(0, 130, 52, .06, .4, .5).Noise(0, 1100, 600, .1, 1.2, .4, 2, .006));
            Save($"sand-{i}", .4, i, -6, s =>
                s.Tone(0, 120 / size, 65 / size, .03, .12, 1).Noise(0, 1300, 500, .06, 1.4, .2, 3, .004));
            Save($"tnt-{i}", 1.4, 6 + i, -2, s => s.Tone(0, 190 / size, 34, .07, 1.1, 2)
                .Noise(0, 2400 / size, 180, .12, 1.4, .9, 5).Noise(.05, 500, 90, .4, 1.4, 1.4, 5)
                .Shower(.1, .9, 16, (at, force) => s.Wood(at, s.Between(.7, 1.6), force * .3)));
            Save($"bomb-{i}", 1, 7 + i, -2, s => s.Tone(0, 230 / size, 46, .05, .7, 1.8)
                .Noise(0, 2800 / size, 240, .1, 1.4, .6, 4.5));
            Save($"whoosh-{i}", .45, i, -7, s => Whoosh(s, 420 * size, 1500 * size));
        }
        Save("shot-big", 1, 4, -2, s => Shot(s, 1.5).Tone(.02, 90, 38, .1, .8, .7).Tone(0, 700, 300, .05, .25, .6));
        Save("load", .35, 5, -7, s => s.Wood(0, 1.3, .7).Tone(.07, 150, 240, .04, .12, 1).Wood(.13, .9, .9));
        Save("last-ball", .8, 6, -7, s => s.Wood(0, 1.3, .7).Wood(.13, .9, .9)
            .Ring(.13, 262, .5, .5, 1, 2, 3.93).Ring(.27, 523, .6, .6, 1, 2, 3.93));
        Save("next-table", .95, 24, -7, s => Roll(s).Wood(.72, 1.5, .8));
        Save("next-boat", 1, 25, -7, s => Whoosh(s, 500, 1300, .55).Shower(.1, .8, 16, (at, force) => Drop(s, at, 1, force * .3)));
        Save("bomb-stick", .22, 9, -7, s => s.Card(0, .7, .8).Tone(.01, 320, 190, .03, .09, .8));
        Save("magnet", .9, 11, -6, Magnet);
        Save("magnet-snap", .4, 23, -4, s => s.Tone(0, 180, 620, .03, .05, .8, .012).Tin(.045, 1.25).Stone(.045, 1.1));
        Save("wormhole", 1, 12, -6, s => Wobble(s, 520, 130));
        Save("pinata-hit", .4, 13, -4, s => s.Card(0, .8).Noise(.01, 3200, 2200, .1, 1, .16, 1.5).Ring(0, 698, .15, .2, 1, 2.76));
        Save("pinata-burst", 1.3, 14, -3, PinataBurst);
        Save("pumpkin", .5, 15, -3, s => s.Tone(0, 210, 75, .04, .2, .9).Tone(0, 620, 340, .04, .12, .7)
            .Noise(0, 800, 260, .07, 1.2, .25, 4).Noise(.05, 1500, 500, .04, .7, .14, 2));
        Save("booster-on", .7, 16, -6, s => Rise(s, 349, 440, 523, 698));
        Save("booster-off", .45, 17, -8, s => Rise(s, 698, 523, 349));
        Save("fairy-dust", 1.3, 18, -7, FairyDust);
        Save("piercing", .8, 19, -3, s => Whoosh(s, 300, 2100, .6).Tone(0, 300, 70, .06, .3, .6).Tone(0, 900, 420, .06, .2, .5).Noise(0, 1800, .08, 1.5));
        Save("big-ball", .5, 20, -5, s => s.Tone(0, 130, 290, .14, .5, .7, .02)
            .Tone(0, 260, 580, .14, .4, .8, .02).Tone(0, 390, 870, .14, .3, .4, .02));
        Save("rope", .4, 21, -6, s => s.Tone(0, 300, 170, .03, .22, .8).Tone(0, 602, 340, .03, .12, .4).Noise(0, 2200, .03, 1.5));
        Save("hammer", .6, 22, -3, s => s.Wood(0, 2.2, .8).Tone(0, 120, 55, .04, .3, .9).Ring(0, 560, .16, 1.3, 1, 1.52, 2.4));
    }

    /// <summary>
    /// Room comes last because it echoes only what the samples hold by then. The length is a hard
    /// limit: layers and echoes stop at its end. As the peak is normalised, the gains in a recipe
    /// only weigh its layers against each other.
    /// </summary>
    static void Save(string name, double seconds, int seed, double peakDb, Func<Synth, Synth> make) =>
        SoundFile.WriteEffect(name, make(new Synth(seconds, seed)).Room(), peakDb);

    static Synth Shot(Synth synth, double size) => synth
        .Tone(0, 250 / size, 52 / size, .045, .45 * size, 1.6)
        .Tone(0, 480 / size, 100 / size, .03, .16, .4)
        .Noise(0, 3200, 240, .09, 1.4, .34 * size, 4)
        .Noise(.03, 800, 200, .3, 1.2, .7 * size, 2, .02);

    /// <summary>A slap on the water, then drops: short tones that rise as their bubbles close.</summary>
    static Synth Splash(Synth synth, double size, int drops)
    {
        synth.Noise(0, 1500 / size, 700 / size, .12, 1.2, .32 * size, 3, .006)
            .Tone(0, 260 / size, 120 / size, .04, .12 * size, .8);
        return synth.Shower(.04, .42 * size, drops, (at, force) => Drop(synth, at, size, force * .5));
    }

    static void Drop(Synth synth, double at, double size, double force)
    {
        // The root softens the effect of size: 1.5 lowers a drop by a factor of 1.22. A drop at
        // 420 Hz rises to between 525 and 714 Hz.
        double pitch = synth.Between(420, 1300) / Math.Sqrt(size);
        synth.Tone(at, pitch, pitch * synth.Between(1.25, 1.7), .03, synth.Between(.04, .09), force, .004);
    }

    /// <summary>Wheels over planks, faster and slower again.</summary>
    static Synth Roll(Synth synth)
    {
        // The half cosine spreads the knocks over .705 s. Their gaps grow from .015 s at the start
        // to .1 s in the middle, then shrink again; a twelfth would fall at .72 s, where
        // next-table puts its final knock.
        for (int i = 0; i < 11; i++) synth.Wood(.72 * (.5 - Math.Cos(Math.PI * i / 11) / 2), synth.Between(.9, 1.2), .3);
        return synth.Noise(0, 350, 600, .3, 1.2, .9, 1.2, .2);
    }

    /// <summary>
    /// Two bands an octave apart swell together. The fade runs from the start, so the upper band's
    /// envelope peaks after about .23 of the length, before its attack is over: at .08 s for .34.
    /// </summary>
    static Synth Whoosh(Synth synth, double from, double to, double length = .34) => synth
        .Noise(0, from, to, length * .5, .5, length * 1.6, 2.4, length * .35)
        .Noise(0, from * .5, to * .5, length * .5, .8, length * 1.4, 1.2, length * .3);

    static Synth Magnet(Synth synth)
    {
        for (int i = 0; i < 9; i++)
        {
            // Each blip rises, and each starts higher than the last, from 150 up to 246 Hz. The
            // lower tone weakens while the one at three times its pitch does not, so the sound
            // gets brighter.
            double from = 150 + i * 12, to = 210 + i * 16;
            synth.Tone(i * .075, from, to, .03, .16, .7 - i * .04, .012).Tone(i * .075, from * 3, to * 3, .03, .11, .5, .012);
        }
        return synth;
    }

    static Synth Wobble(Synth synth, double from, double to)
    {
        for (int i = 0; i < 12; i++)
        {
            // Dividing by 11 makes the twelfth step land exactly on the last pitch. Both tones
            // fall by a quarter, which keeps the second at 1.5 times the first.
            double pitch = from + (to - from) * i / 11;
            synth.Tone(i * .06, pitch * 1.2, pitch * .9, .03, .2, .7, .015)
                .Tone(i * .06, pitch * 1.8, pitch * 1.35, .03, .12, .22, .015);
        }
        return synth;
    }

    /// <summary>
    /// The table holds semitones above 698 Hz, so any mix of pieces stays in one scale: 7 gives
    /// about 1046 Hz. Between stays below 6, so the cast yields only the indices 0 to 5.
    /// </summary>
    static Synth PinataBurst(Synth synth) => synth
        .Card(0, 1.3, 1.3)
        .Tone(0, 220, 80, .04, .25, 1)
        .Noise(0, 3000, 1300, .15, 1.2, .4, 2)
        .Shower(.06, .9, 20, (at, force) => synth.Ring(
            at, 698 * Math.Pow(2, new[] { 0, 2, 4, 7, 9, 12 }[(int)synth.Between(0, 6)] / 12.0),
            .18, force * .3, 1, 2.76, 5.4));

    /// <summary>Marimba notes one after the other.</summary>
    static Synth Rise(Synth synth, params double[] pitches)
    {
        for (int i = 0; i < pitches.Length; i++) synth.Ring(i * .07, pitches[i], .35, .8, 1, 2, 3.93, 9.2);
        return synth;
    }

    static Synth FairyDust(Synth synth)
    {
        double[] scale = [1047, 1175, 1319, 1568, 1760, 2093];
        for (int i = 0; i < 22; i++)
        {
            double pitch = scale[(int)synth.Between(0, 6)];
            // The jitter of up to .012 s is less than the step of .042 s, so notes keep their
            // order. Dividing by 30 leaves the last note 30% of the first one's gain.
            synth.Ring(i * .042 + synth.Between(0, .012), pitch, .32, .34 * (1 - i / 30.0), 1, 2.76);
        }
        return synth.Noise(0, 2800, 5200, .5, .5, .9, .35, .2);
    }
}
