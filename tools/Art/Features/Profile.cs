/*
 * Draws the pictures for avatars: a plate, three frames, a wide banner and a pencil sign. Square
 * gives the plate and the frames one size, so that they line up when laid over each other. The
 * frames share Frame, which paints the ring and runs a callback for the pattern on it. Pearls and
 * crown are added after that call, because Frame keeps its callback out of the opening. Banner is
 * painted on its own, from back to front.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Features;

/// <summary>The three frames of avatars, the plate behind them, and the signs of the profile.</summary>
sealed class Profile : FeatureArt
{
    const float Side = 112;
    const float FrameWidth = 11;

    protected override IEnumerable<Picture> Sprites() =>
    [
        Square("plate", (canvas, body) =>
        {
            canvas.Round(body.Lower(7), 32, Brush.Soft(Ink.WithAlpha(110), 6));
            // Ends 4 units inside the body, while a frame's line is 11 wide, so the frame covers
            // the plate's edge.
            canvas.Round(body.Grow(-4), 26, Brush.Radial(body.MidX, body.MidY - 14, 70, [White, Rgb(0xD2D6E4)]));
        }),
        Square("frame-gold", (canvas, body) => Frame(canvas, body, Sun, () => { })),
        Square("frame-buoy", (canvas, body) => Frame(canvas, body, Coral, () =>
        {
            canvas.DrawRect(Shapes.Around(body.MidX, body.MidY, 34, Side), Brush.Fall(body, White, Grey.Light));
            canvas.DrawRect(Shapes.Around(body.MidX, body.MidY, Side, 34), Brush.Fall(body, White, Grey.Light));
        })),
        Square("frame-pearls", (canvas, body) =>
        {
            Frame(canvas, body, Grape, () => { });
            // One pearl lies at (43, 43) from the middle, in a corner; turns of 0, 90, 180 and 270
            // degrees give the four.
            for (int i = 0; i < 4; i++) canvas.At(body.MidX, body.MidY, () => Pearl(canvas, 43, 43), turn: i * 90);
            canvas.Part(body.MidX, 0, 40, crown => Emoji.Draw(crown, "crown"));
        }),
        new("banner", 804, 380, Banner),
        .. Emoji.All(1, "pencil"),
    ];

    static Picture Square(string name, Action<SKCanvas, SKRect> draw) => new(name, Side, Side, draw) { Scale = 2 };

    static void Frame(SKCanvas canvas, SKRect body, Tone tone, Action pattern)
    {
        var middle = body.Grow(-FrameWidth / 2);
        // Six units wider than the coloured line that follows, so 3 units of dark stay visible on
        // both sides of it.
        canvas.Round(middle, 25, Brush.Line(tone.Dark, FrameWidth + 6));
        canvas.Round(middle, 25, Brush.Fall(body, tone.Light, tone.Base, tone.Deep).AsLine(FrameWidth));
        canvas.Save();
        // Takes the opening out of the drawing area, so a pattern may paint straight across, as
        // the buoy's bars do, and the picture still shows through. Restore lifts this again for
        // whatever is drawn later.
        canvas.ClipRoundRect(new SKRoundRect(body.Grow(-FrameWidth), 19), SKClipOperation.Difference, antialias: true);
        pattern();
        canvas.Restore();
        canvas.Round(body.Grow(-3), 27, Brush.Fall(0, 50, White.WithAlpha(210), White.WithAlpha(0)).AsLine(2));
    }

    static void Pearl(SKCanvas canvas, float x, float y)
    {
        canvas.DrawCircle(x, y, 10, Brush.Fill(Grape.Dark));
        canvas.DrawCircle(x, y, 7.5f, Brush.Radial(x, y, 9, [White, Pink.Light]));
    }

    /// <summary>A postcard of the beach, on which the player's picture stands.</summary>
    static void Banner(SKCanvas canvas, SKRect body) => canvas.Outdoors(body, 190, () =>
    {
        canvas.Glow(body.MidX, 150, 300, Rgb(0xFFF8D0, 220));
        canvas.Cloud(220, 70, 70);
        canvas.Cloud(600, 100, 54);
        canvas.Sea(new SKRect(0, 180, body.Right, 320), Rgb(0x6FE0EE), Rgb(0x2CB4E6));
        // Starts 40 units above the sea's lower end, to cover it with the beach.
        canvas.Sand(new SKRect(0, 280, body.Right, 700));
        canvas.At(56, 360, () => BeachProps.Palm(canvas, 110), scale: .36f);
        canvas.At(748, 360, () => BeachProps.Palm(canvas, -110), scale: .33f);
    });
}
