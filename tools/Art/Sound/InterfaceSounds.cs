namespace Art.Sound;

/// <summary>Buttons, popups, coins and rewards: short, warm and wooden.</summary>
static class InterfaceSounds
{
    static readonly double[] s_bell = [1, 2.76, 5.4];
    static readonly double[] s_marimba = [1, 3.93, 9.2];

    /// <summary>C, D, E, G, A, C: coins sound well together, and with the menu's music.</summary>
    static readonly double[] s_notes = [1047, 1175, 1319, 1568, 1760, 2093];

    /// <summary>E, G, C, over the fanfare in C.</summary>
    static readonly double[] s_stars = [659, 784, 1047];

    public static void Write()
    {
        Save("button", .16, -6, s =>
            s.Tone(0, 430, 860, .018, .11, 1).Tone(0, 860, 1720, .018, .05, .2).Noise(0, 2600, .012, 1.2));
        Save("button-soft", .14, -10, s => s.Tone(0, 380, 620, .018, .09, 1).Noise(0, 1800, .01, 1));
        Save("toggle", .16, -8, s => s.Wood(0, .8, .7).Tone(.045, 620, 930, .015, .08, .8));
        Save("popup-open", .4, -7, s => Notes(s, .05, .26, 392, 523, 784).Noise(0, 500, 1400, .1, .6, .3, .8, .08));
        Save("popup-close", .3, -9, s => Notes(s, .05, .2, 523, 349).Noise(0, 1200, 400, .08, .6, .22, .6, .03));
        Save("page", .3, -5, s => s.Noise(0, 700, 1700, .06, .7, .2, 1.6, .05).Wood(.06, .7, .3));
        Save("error", .34, -8, s => s.Ring(0, 233, .16, 1, s_marimba).Ring(.11, 196, .2, 1, s_marimba));
        Save("count", .07, -10, s => s.Ring(0, 1047, .06, 1, 1, 2.76).Noise(0, 2400, .008, .6));
        Save("tick", .08, -8, s => s.Wood(0, .55, 1));
        Save("tick-slow", .14, -7, s => s.Wood(0, .8, 1).Ring(0, 587, .1, .4, s_marimba));
        Save("land", .7, -5, s => Notes(s, 0, .5, 523, 659, 784).Wood(0, 1.4, .8));
        Save("step", .6, -6, s => Notes(s, .08, .4, 659, 988));
        Save("unlock", .8, -5, s =>
            s.Tin(0, .7, .5).Tin(.08, .6, .4).Ring(.16, 784, .4, .8, s_bell).Ring(.24, 1175, .5, .8, s_bell));
        Save("buy", .9, -5, s => s.Wood(0, 1, .7).Ring(.06, 1047, .3, .5, s_bell).Ring(.13, 1568, .6, .7, s_bell)
            .Shower(.15, .5, 9, (at, force) => Coin(s, at, force * .25)));
        Save("done", .35, -8, s => Notes(s, .07, .18, 784, 1047));
        Save("heart", .8, -5, s => s.Tone(0, 130, 85, .03, .14, 1).Tone(.14, 150, 95, .03, .16, 1)
            .Ring(.14, 523, .4, .6, s_marimba).Ring(.22, 784, .5, .6, s_marimba));
        Save("more-balls", .7, -5, s => s.Wood(0, 1.2, .5).Wood(.07, 1.1, .5).Wood(.14, 1, .5)
            .Ring(.14, 523, .3, .6, s_marimba).Ring(.21, 784, .45, .8, s_marimba));
        Save("reward", 1, -5, s => Notes(s, .07, .5, 523, 659, 784, 1047).Ring(.28, 2093, .6, .35, s_bell));
        Save("reward-item", .4, -7, s => s.Tone(0, 420, 784, .02, .14, .9).Ring(.05, 1319, .3, .7, s_marimba).Noise(0, 1600, .012, .5));
        Save("reward-bought", .7, -6, s =>
            s.Wood(0, 1.5, .9).Noise(0, 700, .05, .7).Ring(.12, 1568, .5, .5, s_bell).Ring(.12, 784, .3, .6, s_marimba));
        Save("reward-goal", 1, -5, s => Notes(s, .055, .3, 784, 880, 1047, 1175, 1319).Ring(.275, 1568, .6, .7, s_bell)
            .Ring(.275, 523, .4, .6, s_marimba));
        Save("reward-video", .9, -5, s => Clap(Clap(Notes(s, .12, .45, 659, 587, 784), .36), .54).Ring(.36, 1047, .5, .7, s_marimba));
        Save("out-of-balls", 1, -6, s =>
            Notes(s, .19, .6, 523, 440, 349).Ring(.38, 175, .6, .5, 1, 2, 3).Noise(.38, 500, .05, .8));
        Save("level-start", .95, -5, s => Start(s, 698));
        Save("level-start-forest", .95, -5, s => Start(s, 587));
        Save("level-start-meadow", .95, -5, s => Start(s, 523));
        Save("level-start-water", .95, -5, s => Start(s, 784));
        Save("level-start-desert", .95, -5, s => Start(s, 440));
        for (int i = 1; i <= 3; i++)
        {
            int note = i;
            Save($"coin-{i}", .62, -5, s => s.Ring(0, s_notes[note - 1], .28, .8, s_bell)
                .Ring(.055, s_notes[note], .34, .8, s_bell).Ring(.12, s_notes[note + 1], .5, 1, s_bell));
            Save($"coins-{i}", 1, -5, s => s.Shower(0, .7, 18, (at, force) => Coin(s, at, .3 + force * .3)), take: i);
            Save($"star-{i}", .8, -5, s => Star(s, s_stars[note - 1]));
        }
    }

    static void Save(string name, double seconds, double peakDb, Func<Synth, Synth> make, int take = 0) =>
        SoundFile.WriteEffect(name, make(new Synth(seconds, name.Length + take)).Room(.12, .22), peakDb);

    static Synth Notes(Synth synth, double apart, double fade, params double[] pitches)
    {
        for (int i = 0; i < pitches.Length; i++)
            synth.Ring(i * apart, pitches[i], fade, .8, s_marimba).Noise(i * apart, 1400, .012, .4);
        return synth;
    }

    /// <summary>Twice the fifth, then the keynote of the arena's music.</summary>
    static Synth Start(Synth synth, double keynote) => Notes(synth, .13, .45, keynote * .75, keynote * .75, keynote)
        .Ring(.39, keynote * 1.5, .5, .5, s_marimba)
        .Wood(0, 1.2, .5).Wood(.13, 1.2, .5).Wood(.26, 1, .8);

    /// <summary>A few hands, not quite together.</summary>
    static Synth Clap(Synth synth, double at) => synth.Shower(at, at + .03, 5, (hand, force) => synth.Noise(hand, 1300, .05, force));

    /// <summary>A coin on another: two small bells, the second a step higher.</summary>
    static Synth Coin(Synth synth, double at, double force)
    {
        int note = (int)synth.Between(0, s_notes.Length - 1);
        return synth.Ring(at, s_notes[note], .16, force * .7, s_bell)
            .Ring(at + .055, s_notes[note + 1], .34, force, s_bell)
            .Noise(at, 4200, .008, force * .5);
    }

    static Synth Star(Synth synth, double pitch) => synth
        .Ring(0, pitch, .4, .9, s_marimba)
        .Ring(.05, pitch * 1.5, .45, .6, s_marimba)
        .Ring(.1, pitch * 2, .6, .7, s_bell)
        .Tone(0, 200, 90, .03, .12, .6);
}
