using Art.Sound;

namespace Art.Features;

/// <summary>The boosters' own sounds, apart from those of toys and cannon.</summary>
sealed class Boosters : FeatureArt
{
    /// <summary>Pentatonic, so that notes in any order and number sound well together.</summary>
    static readonly double[] Notes = [784, 880, 1047, 1175, 1319];

    protected override void WriteSounds()
    {
        for (int i = 0; i < Notes.Length; i++)
        {
            double note = Notes[i];
            WriteEffect($"twinkle-{i + 1}", new Synth(.5, i).Ring(0, note * 2, .35, 1, 1, 2.76).Room(), -13);
            WriteEffect($"pop-{i + 1}", new Synth(.45, i)
                .Tone(0, 240, note, .014, .09, 1.2).Noise(0, 3500, .02, .5).Ring(.02, note, .3, .55, 1, 2, 3.93).Room(), -6);
        }

        WriteEffect("lift", Lift(new Synth(1.4)).Room(), -8);
        WriteEffect("fuse", Fuse(new Synth(1.05)), -14);
        WriteEffect("rocket", new Synth(1.1)
            .Tone(0, 200, 70, .05, .25, 1).Noise(0, 500, 2600, .35, .9, 1.3, 3, .04)
            .Tone(.04, 700, 1900, .4, 1.2, .22, .1).Room(), -3);
    }

    /// <summary>A harp that runs up two octaves over a breath of air.</summary>
    static Synth Lift(Synth synth)
    {
        for (int i = 0; i < 2 * Notes.Length; i++)
            synth.Ring(i * .085, Notes[i % Notes.Length] / (i < Notes.Length ? 2 : 1), .55, .5 + i * .03, 1, 2, 3);
        return synth.Noise(0, 900, 4200, .6, .5, 1.3, .3, .5);
    }

    /// <summary>A hiss that crackles faster towards its end.</summary>
    static Synth Fuse(Synth synth)
    {
        for (int i = 0; i < 26; i++) synth.Noise(Math.Sqrt(i / 27.0), synth.Between(2500, 6000), .02, synth.Between(.4, 1));
        return synth.Noise(0, 4200, 6000, .6, 1, 5, .5, .1);
    }
}
