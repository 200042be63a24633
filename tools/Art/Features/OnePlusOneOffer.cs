/*
 * Paints a beach backdrop, the bucket, chain and padlock sprites, and two larger scenes. Bucket is
 * the shared piece: Castles, BucketPicture and Twins place it at different scales and pass a
 * callback that draws what lies inside. BucketPicture, Chain and Padlock put their origin in the
 * middle of the picture at scale 4, so their coordinates agree when the sprites are centred on the
 * same point.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Features.Shop;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Twin Buckets: two smiling buckets on the sand, and the chain that holds one of them.</summary>
sealed class OnePlusOneOffer : FeatureArt
{
    protected override IEnumerable<Picture> Backdrops() => [Seascape.Noon.Paint("sands", new(1000, 280), 1220, Sky, Castles)];

    protected override IEnumerable<Picture> Sprites() =>
    [
        BucketPicture(Blue), BucketPicture(Coral),
        Chain("chain-left", side: -1), Chain("chain-right", side: 1), Padlock("locked"), Padlock("unlocked"),
        new("twins", 720, 440, Twins),
        new("beach", 854, 770, Beach),
    ];

    static void Sky(SKCanvas canvas) =>
        Seaside.Clouds(canvas, (-1380, 300, 1.6f), (-720, 560, 1.2f), (620, 180, .9f), (1300, 620, 1.5f));

    /// <summary>Everything on this beach comes in pairs.</summary>
    static void Castles(SKCanvas canvas)
    {
        // One pass per side: multiplying x by -1 or 1 mirrors the positions, and the number given
        // to the palm takes the opposite sign.
        foreach (var (side, tone) in new[] { (-1, Blue), (1, Coral) })
        {
            canvas.Stamp("sailboat", side * 880, 1060, 170);
            canvas.At(side * 1560, 1560, () => BeachProps.Palm(canvas, side * -130), scale: 1.2f);
            canvas.At(side * 1080, 1620, () => BeachProps.Sandcastle(canvas), scale: 1.25f);
            canvas.At(side * 740, 1680, () => Bucket(canvas, tone, () => { }), scale: 2);
            canvas.Prop("crab", side * 1340, 1820, 130);
            canvas.At(side * 900, 1840, () => BeachProps.Starfish(canvas, tone));
        }
    }

    /// <summary>
    /// At scale 4 the 400 wide picture spans -50 to 50 in the units of Bucket.
    /// </summary>
    static Picture BucketPicture(
        Tone tone) => new($"bucket-{tone.Name}", 400, 400, (canvas, body) => canvas.At(body.MidX, body.MidY, () =>
    {
        Ground(canvas, 84);
        Bucket(canvas, tone, () => canvas.DrawOval(0, -27, 30, 5, Brush.Soft(Sun.Light, 2.5f)));
    }, scale: 4));

    static void Bucket(SKCanvas canvas, Tone tone, Action contents)
    {
        canvas.DrawOval(0, -28, 43, 12, Brush.Fill(tone.Dark));
        canvas.DrawOval(0, -28, 40, 9.5f, Brush.Fall(-38, -18, tone.Light, tone.Base));
        canvas.DrawOval(0, -27, 36, 7, Brush.Fill(tone.Dark));
        // Contents come after the hole and before the front, which hides their lower part; the
        // callback draws in the bucket's coordinates, where the opening lies at y = -27.
        contents();
        Outlined(canvas, "M-39 -26 Q0 -14 39 -26 L29 38 Q0 48 -29 38Z", tone);
        Stroke(canvas, "M-30 -10 L-24 26", White.WithAlpha(150), 3);
        Stroke(canvas, "M-40 -26 Q0 -13 40 -26", tone.Light, 6, tone.Dark);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.DrawOval(side * 19, 15, 5, 3.2f, Brush.Fill(Pink.Light));
            canvas.DrawOval(side * 12, 4, 4.2f, 5.6f, Brush.Fill(Ink));
            // The glint is shifted left in both eyes and not mirrored, so the light seems to come
            // from one side.
            canvas.DrawCircle(side * 12 - 1.3f, 2, 1.7f, Brush.Fill(White));
        }

        Stroke(canvas, "M-8 16 Q0 25 8 16", Ink, 2.8f);
    }

    /// <summary>From the middle of the bucket to one of its sides.</summary>
    static Picture Chain(string name, int side) => new(name, 400, 240, (canvas, body) => canvas.At(body.MidX, body.MidY, () =>
    {
        foreach (var paint in new[] { Brush.Line(Grey.Dark, 4), Brush.Line(Grey.Light, 2) })
        {
            // Links climb as they go out: x is 0, 8.6, 17.2, 25.8, 34.4 away and y is -8, -8.6,
            // -10.4, -13.4, -17.6, with odd ones thin as if seen edge-on. The dark pass is
            // complete before the light one, so no outline crosses a lighter link. Link 0 is the
            // same for both sides.
            for (int i = 0; i <= 4; i++) canvas.DrawOval(side * i * 8.6f, -8 - i * i * .6f, 5.4f, i % 2 == 0 ? 3.4f : 1, paint);
        }
    }, scale: 4));

    static Picture Padlock(string emoji) => new(emoji, 220, 220, (canvas, body) =>
        canvas.At(body.MidX, body.MidY, () => canvas.Part(0, 4, 42, c => Emoji.Draw(c, emoji)), scale: 4));

    static void Twins(SKCanvas canvas, SKRect body)
    {
        canvas.Glow(body.MidX, 230, 210, Sun.Light.WithAlpha(150));
        foreach (var (side, tone) in new[] { (-1, Blue), (1, Coral) })
            canvas.At(body.MidX + side * 170, 296, () => Bucket(canvas, tone, () => Mound(canvas, 0, -27, 4, 21)), side * 9, 3);
        canvas.Title("1+1", body.MidX, 90, 140, Green.Dark);
        foreach (var (x, y, size) in new[] { (50, 120, 24), (672, 104, 28), (190, 60, 14) }) Sparkle(canvas, x, y, size);
    }

    static void Beach(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 400, Seaside.Noon);
        Seaside.Cloud(canvas, 430, 70, .8f);
        Seaside.Sea(canvas, body, 390);
        canvas.Stamp("sailboat", 427, 372, 70);
        Seaside.Sand(canvas, body, 520);
    });
}
