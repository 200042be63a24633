/*
 * Paints two sprites, the bottle at sea and the note. Emblem sets Bottle between two calls of
 * Wave, the far bank before it and the near one after, so that the bottle looks half sunk. Bottle
 * works around its own origin, and Emblem places and turns it; Note draws its sheet in the same
 * paper tone.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Bottle Post: a message in a bottle that rides in on a wave, and the note from inside it.</summary>
sealed class News : FeatureArt
{
    static readonly Tone s_paper = new("paper", 0xFFFDF2, 0xFFF0CC, 0xEBCB8E, 0xB98A4A);

    /// <summary>
    /// The 60 in Slice exceeds the 50 wide rolls that Note draws at both ends; keep the two in
    /// step.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("emblem", 720, 440, Emblem),
        new("note", 860, 220, Note) { Slice = new Slice(60, 44, 60, 44) { Rows = 8 } },
    ];

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        Wave(canvas, 300, 40, Blue.Base, Blue.Deep);
        canvas.At(body.MidX, 215, () => Bottle(canvas), -24);
        Wave(canvas, 345, 80, Blue.Light, Blue.Base);
        canvas.Part(90, 300, 150, c => Emoji.Draw(c, "wrapped-gift"), -14);
        canvas.Part(640, 310, 130, c => Emoji.Draw(c, "tropical-fish"), 12);
        canvas.Part(170, 90, 110, c => Emoji.Draw(c, "sparkles"));
    }

    static void Bottle(SKCanvas canvas)
    {
        using var glass = Svg(
            "M-170-90H40C110-90 110-38 165-38H225V38H165C110 38 110 90 40 90H-170Q-220 90-220 40V-40Q-220-90-170-90Z");
        // The cork goes first, so the glass and later the lip hide its inner end and only x 235 to
        // 285 shows.
        Slab.Draw(canvas, new SKRect(200, -30, 285, 30), 14, new("cork", 0xF2C48A, 0xD99A55, 0xB0702F, 0x6E3F14), 6, 4);
        canvas.DrawPath(glass, Brush.Fall(-90, 90, Mint.Light, Mint.Base));
        Slab.Draw(canvas, new SKRect(-175, -42, 70, 42), 26, s_paper, 10, 4);
        Slab.Draw(canvas, new SKRect(-72, -46, -36, 46), 8, Coral, 6, 3);
        canvas.DrawRoundRect(-180, -72, 210, 16, 8, 8, Brush.Fill(White.WithAlpha(190)));
        canvas.DrawPath(glass, new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 9, Color = Mint.Dark });
        Slab.Draw(canvas, new SKRect(205, -48, 235, 48), 14, Mint, 5, 5);
    }

    /// <summary>A bank of round crests with foam on them.</summary>
    static void Wave(SKCanvas canvas, float top, float left, SKColor upper, SKColor lower)
    {
        // Foam for the whole row goes first, or it would cover the neighbouring crests. The row is
        // even about x = 360 when left is a multiple of 40: 40 gives eight crests from 80 to 640,
        // and 80 gives seven from 120 to 600, in the gaps of the others. The extra 1 absorbs
        // rounding.
        for (float x = left + 40; x <= 680 - left + 1; x += 80) canvas.DrawCircle(x, top + 46, 58, Brush.Fill(White));
        for (float x = left + 40; x <= 680 - left + 1; x += 80)
            canvas.DrawCircle(x, top + 56, 52, Brush.Fall(top, top + 110, upper, lower));
    }

    static void Note(SKCanvas canvas, SKRect body)
    {
        Slab.Draw(canvas, SKRect.Inflate(body, -20, -12), 14, s_paper, 6, 4);
        Slab.Draw(canvas, new SKRect(0, 0, 50, body.Height), 24, s_paper, 12, 4);
        Slab.Draw(canvas, new SKRect(body.Width - 50, 0, body.Width, body.Height), 24, s_paper, 12, 4);
    }
}
