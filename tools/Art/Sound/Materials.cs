/*
 * Builds knocks on toy materials by adding layers to a Synth: a ring of partials, a gliding tone
 * for the body and a short noise for the contact. A larger size lowers pitches and lengthens some
 * fades, so it must be above zero; force scales the gains alone. Shower plays no sound itself but
 * calls back with a time and a force for each piece.
 */
namespace Art.Sound;

/// <summary>The sounds of the toys' materials: the partials and the noise of a knock.</summary>
static class Materials
{
    /// <summary>
    /// These tables are multiples of the pitch given to Ring, which weakens by position: the fourth
    /// partial here gets 1/3.7 of the gain and 1/3.1 of the fade.
    /// </summary>
    static readonly double[] s_bar = [1, 2.76, 5.40, 8.93];
    static readonly double[] s_plate = [1, 1.52, 2.09, 2.87, 3.61, 4.42, 5.83];
    static readonly double[] s_glass = [1, 2.32, 4.25, 6.63];
    static readonly double[] s_box = [1, 2.02, 3.3];
    static readonly double[] s_lump = [1, 1.71, 2.63, 3.4];

    public static Synth Wood(this Synth synth, double at, double size, double force = 1) => synth
        .Ring(at, 430 / size, .13 * size, force, s_bar)
        .Tone(at, 210 / size, 130 / size, .02, .11 * size, force * .8)
        .Noise(at, 2600, .018, force * 1.6);

    /// <summary>A hollow block: the air in it sounds longer than its walls.</summary>
    public static Synth Block(this Synth synth, double at, double size, double force = 1) => synth
        .Ring(at, 700 / size, .12 * size, force, s_box)
        .Tone(at, 420 / size, 350 / size, .015, .09 * size, force * .7)
        .Noise(at, 2200 / size, .014, force * 1.5);

    public static Synth Tin(this Synth synth, double at, double size, double force = 1) => synth
        .Ring(at, 620 / size, .2 * size, force * .5, s_plate)
        .Ring(at, 1490 / size, .11 * size, force * .25, s_plate)
        .Tone(at, 260 / size, 180 / size, .02, .07, force * .6)
        .Noise(at, 3800, .02, force * 1.3);

    /// <summary>
    /// Ring leaves out partials from 19845 Hz up. The highest here is 11602 Hz at size 1, so glass
    /// below a size of about .58 loses it.
    /// </summary>
    public static Synth Glass(this Synth synth, double at, double size, double force = 1) => synth
        .Ring(at, 1750 / size, .24 * size, force * .7, s_glass)
        .Tone(at, 420 / size, 330 / size, .02, .05, force * .5)
        .Noise(at, 4200, .01, force * .8);

    /// <summary>
    /// The upper ring follows the root of the size and keeps its fade, so a large stone still
    /// clicks: size 4 gives 72.5 Hz below but 310 Hz above.
    /// </summary>
    public static Synth Stone(this Synth synth, double at, double size, double force = 1) => synth
        .Ring(at, 290 / size, .06 * size, force * .6, s_lump)
        .Ring(at, 620 / Math.Sqrt(size), .085, force * 1.2, s_lump)
        .Tone(at, 150 / size, 78 / size, .025, .13 * size, force * .6)
        .Noise(at, 1500, .035, force * 2);

    public static Synth Ice(this Synth synth, double at, double size, double force = 1) => synth
        .Ring(at, 1180 / size, .09 * size, force * .7, s_lump)
        .Tone(at, 330 / size, 210 / size, .02, .06, force * .7)
        .Noise(at, 3300, .022, force * 1.3);

    public static Synth Card(this Synth synth, double at, double size, double force = 1) => synth
        .Tone(at, 190 / size, 95 / size, .02, .1 * size, force * .5)
        .Ring(at, 540 / Math.Sqrt(size), .085, force * 1.1, s_lump)
        .Noise(at, 1100, .05, force * 2.2)
        .Noise(at, 2400, .015, force);

    /// <summary>Pieces that fall one after another: many at first, few in the end.</summary>
    public static Synth Shower(this Synth synth, double from, double until, int count, Action<double, double> piece)
    {
        for (int i = 0; i < count; i++)
        {
            // The power crowds pieces towards the start: a draw of .5 becomes .31, with a force of
            // .75. Force runs from 1 down to .2, and calls come in no order of time.
            double place = Math.Pow(synth.Between(0, 1), 1.7);
            piece(from + (until - from) * place, 1 - place * .8);
        }
        return synth;
    }
}
