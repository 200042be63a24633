namespace Art.Sound;

/// <summary>Buttons, popups, coins and rewards: short, warm and wooden.</summary>
static class InterfaceSounds
{
    static readonly double[] s_bell = [1, 2.76, 5.4];
    static readonly double[] s_marimba = [1, 3.93, 9.2];

    public static void Write()
    {
        Save("button", .16, -6, s =>
            s.Tone(0, 430, 860, .018, .11, 1).Tone(0, 860, 1720, .018, .05, .2).Noise(0, 2600, .012, 1.2));
        Save("button-soft", .14, -10, s => s.Tone(0, 380, 620, .018, .09, 1).Noise(0, 1800, .01, 1));
        Save("toggle", .16, -8, s => s.Wood(0, .8, .7).Tone(.045, 620, 930, .015, .08, .8));
        Save("popup-open", .4, -7, s => Notes(s, .05, .26, 392, 523, 784).Noise(0, 500, 1400, .1, .6, .3, .8, .08));
        Save("popup-close", .3, -9, s => Notes(s, .05, .2, 523, 349).Noise(0, 1200, 400, .08, .6, .22, .6, .03));
        Save("page", .3, -10, s => s.Noise(0, 700, 1700, .06, .7, .2, 1.6, .05).Wood(.06, .7, .3));
        Save("error", .34, -8, s => s.Ring(0, 233, .16, 1, s_marimba).Ring(.11, 196, .2, 1, s_marimba));
        Save("count", .07, -10, s => s.Ring(0, 1047, .06, 1, 1, 2.76).Noise(0, 2400, .008, .6));
        Save("tick", .08, -8, s => s.Wood(0, .55, 1));
        Save("tick-slow", .14, -7, s => s.Wood(0, .8, 1).Ring(0, 587, .1, .4, s_marimba));
        Save("land", .7, -5, s => Notes(s, 0, .5, 523, 659, 784).Wood(0, 1.4, .8));
        Save("step", .6, -6, s => Notes(s, .08, .4, 659, 988));
        Save("unlock", .8, -5, s =>
            s.Tin(0, .7, .5).Tin(.08, .6, .4).Ring(.16, 784, .4, .8, s_bell).Ring(.24, 1175, .5, .8, s_bell));
        Save("buy", .9, -5, s => s.Wood(0, 1, .7).Ring(.06, 1568, .3, .5, s_bell).Ring(.13, 2093, .6, .7, s_bell)
            .Shower(.15, .5, 9, (at, force) => Coin(s, at, s.Between(1500, 2300), force * .25)));
        Save("reward", 1, -5, s => Notes(s, .07, .5, 523, 659, 784, 1047).Ring(.28, 2093, .6, .35, s_bell));
        Save("level-start", .95, -5, s => Notes(s, .13, .45, 392, 392, 523).Ring(.39, 784, .5, .5, s_marimba)
            .Wood(0, 1.2, .5).Wood(.13, 1.2, .5).Wood(.26, 1, .8));
        for (int i = 1; i <= 3; i++)
        {
            double pitch = 1568 + 96 * i;
            Save($"coin-{i}", .62, -5, s => s
                .Ring(0, pitch, .28, .8, s_bell).Ring(.055, pitch * 1.26, .34, .8, s_bell).Ring(.12, pitch * 1.5, .5, 1, s_bell));
            Save($"star-{i}", .8, -5, s => Star(s, 659 * Math.Pow(2, (i - 1) / 4.0)));
        }
        Save("coins", 1, -5, s => s.Shower(0, .7, 18, (at, force) => Coin(s, at, s.Between(1250, 2100), .3 + force * .3)));
    }

    static void Save(string name, double seconds, double peakDb, Func<Synth, Synth> make) =>
        SoundFile.WriteEffect(name, make(new Synth(seconds, name.Length)).Room(.12, .22), peakDb);

    static Synth Notes(Synth synth, double apart, double fade, params double[] pitches)
    {
        for (int i = 0; i < pitches.Length; i++)
            synth.Ring(i * apart, pitches[i], fade, .8, s_marimba).Noise(i * apart, 1400, .012, .4);
        return synth;
    }

    /// <summary>A coin on another: two small bells, the second a fourth higher.</summary>
    static Synth Coin(Synth synth, double at, double pitch, double force) => synth
        .Ring(at, pitch, .16, force * .7, s_bell)
        .Ring(at + .055, pitch * 1.335, .34, force, s_bell)
        .Noise(at, 4200, .008, force * .5);

    static Synth Star(Synth synth, double pitch) => synth
        .Ring(0, pitch, .4, .9, s_marimba)
        .Ring(.05, pitch * 1.5, .45, .6, s_marimba)
        .Ring(.1, pitch * 2, .6, .7, s_bell)
        .Tone(0, 200, 90, .03, .12, .6);
}
