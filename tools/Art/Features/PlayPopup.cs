/*
 * Paints three postcards through one method; they differ in the sky colours and the six toys
 * passed to it. Postcard lays the scenery from back to front, then stacks the toys on the table
 * and puts the cannon in front, so a new card needs only a name, a sky and a list.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Toys;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Features;

/// <summary>A postcard for each difficulty: the later the hour, the sturdier the toys.</summary>
sealed class PlayPopup : FeatureArt
{
    static readonly SKColor[] s_dusk = [Rgb(0x2B2A86), Rgb(0x7A4BC8), Rgb(0xF08FC0)];

    protected override IEnumerable<Picture> Sprites() =>
    [
        Postcard("normal", Seaside.Noon, Rounds.Can, toy => Blocks.Colour(toy, Mint), Rounds.Jar, toy => Blocks.Colour(toy, Sun),
            toy => Blocks.Colour(toy, Pink), Blocks.Ice),
        Postcard("hard", Seaside.Evening, Blocks.Stone, Blocks.Box, Blocks.Stone, Blocks.Ice, Blocks.Box, Rounds.Pumpkin),
        Postcard("super-hard", s_dusk, Blocks.Stone, Rounds.Tnt, Blocks.Stone, Blocks.Stone, Blocks.Stone, Rounds.Tnt),
    ];

    /// <param name="toys">A pyramid of six, from the lower left.</param>
    static Picture Postcard(string name, SKColor[] sky, params Action<SKCanvas>[] toys) =>
        new(name, 804, 440, (canvas, body) => Seaside.Framed(canvas, body, () =>
        {
            Seaside.Sky(canvas, body, 230, sky);
            // Arrays compare by reference: a copy of Seaside.Noon with the same colours would put
            // the sun at 170, not at 80.
            Seaside.Sun(canvas, 110, sky == Seaside.Noon ? 80 : 170, 36);
            Seaside.Cloud(canvas, 240, 56, .6f);
            Seaside.Cloud(canvas, 742, 76, .7f);
            Seaside.Sea(canvas, body, 230);
            canvas.Part(400, 216, 64, boat => Emoji.Draw(boat, "sailboat"));
            Seaside.Sand(canvas, body, 304);

            Seaside.Table(canvas, 610, 310, 290, 92);
            (float X, float Y)[] places = [(528, 272), (610, 272), (692, 272), (569, 194), (651, 194), (610, 116)];
            // Zip stops at the shorter list, so a missing toy leaves its place empty and a seventh
            // is dropped. Going from the bottom row up lets upper toys overlap lower ones: rows
            // are 78 apart and toys 86 in size.
            foreach (var (toy, (x, y)) in toys.Zip(places)) canvas.Part(x, y, 86, toy);

            // The trail's climb slows as the dots grow: y is 214, 190.6, 170.4, 153.4 and the
            // radius 6, 7, 8, 9.
            for (int i = 0; i < 4; i++)
                canvas.DrawCircle(252 + i * 25, 214 - i * 25 + i * i * 1.6f, 6 + i, Brush.Fill(White.WithAlpha(220)));
            Seaside.Shadow(canvas, 140, 404, 220);
            canvas.Part(146, 312, 226, Cannon.FromTheSide);
            canvas.Part(340, 384, 74, Balls.Pile);
        }));
}
