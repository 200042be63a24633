using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Ui;

/// <summary>Everything with round ends: badges, counters, labels, progress bars, sliders and switches.</summary>
static class Pills
{
    public static IEnumerable<Picture> All()
    {
        foreach (var tone in Palette.All)
        {
            yield return Pill($"badge-{tone.Name}", 62, (canvas, body) => Badge(canvas, body, tone));
            yield return Pill($"label-{tone.Name}", 44, (canvas, body) => Label(canvas, body, tone));
            yield return Pill($"fill-{tone.Name}", 40, (canvas, body) => Fill(canvas, body, tone));
        }
        yield return Pill("track", 46, Track);
        yield return Pill("fill-small-sun", 28, (canvas, body) => Fill(canvas, body, Palette.Sun));
        yield return Pill("counter", 68, Counter);
        yield return Pill("pill", 54, (canvas, body) => canvas.Round(body, body.Height / 2, Brush.Fill(Palette.White)));
        yield return Scroll("scroll-track", (canvas, body) => Popups.Well(canvas, body, 8, Palette.SheetDeep));
        yield return Scroll("scroll-thumb", (canvas, body) => canvas.Round(body.Grow(-2), 6, Brush.Fill(Palette.Rgb(0xC9A66B))));
        yield return Switch("toggle-off", Palette.Grey);
        yield return Switch("toggle-on", Palette.Green);
        yield return new Picture("knob", 72, 72, Knob);
    }

    static Picture Pill(string name, float height, Action<SKCanvas, SKRect> draw)
    {
        float end = MathF.Ceiling(height / 2) + 1, half = height / 2 - 2;
        return new(name, height * 3, height, draw) { Slice = new Slice(end, half, end, half) };
    }

    static Picture Scroll(string name, Action<SKCanvas, SKRect> draw) =>
        new(name, 16, 64, draw) { Slice = new Slice(6, 16, 6, 16) };

    static void Badge(SKCanvas canvas, SKRect body, Tone tone)
    {
        float radius = body.Height / 2;
        canvas.Round(body.Lower(5), radius, Brush.Soft(Palette.Ink.WithAlpha(90), 5));
        canvas.Round(body.Grow(4), radius + 4, Brush.Fill(Palette.White));
        canvas.Round(body, radius, Brush.Fall(body, Palette.Mix(tone.Light, tone.Base, .5f), tone.Base));
    }

    /// <summary>The name or countdown over the foot of a menu button.</summary>
    static void Label(SKCanvas canvas, SKRect body, Tone tone)
    {
        canvas.Round(body.Grow(3), body.Height / 2 + 3, Brush.Fill(tone.Dark));
        canvas.Round(body, body.Height / 2, Brush.Fall(body, tone.Base, tone.Deep));
    }

    static void Counter(SKCanvas canvas, SKRect body)
    {
        float radius = body.Height / 2;
        canvas.Round(body.Lower(8), radius, Brush.Soft(Palette.Ink.WithAlpha(90), 8));
        canvas.Round(body.Grow(4), radius + 4, Brush.Fill(Palette.White));
        canvas.Round(body, radius, Brush.Fall(body, Palette.PillTop, Palette.PillFoot));
    }

    static void Track(SKCanvas canvas, SKRect body)
    {
        canvas.Round(body.Grow(5), body.Height / 2 + 5, Brush.Fill(Palette.Ink));
        canvas.Round(body, body.Height / 2, Brush.Fall(body, Palette.TrackTop, Palette.TrackFoot));
    }

    static void Fill(SKCanvas canvas, SKRect body, Tone tone)
    {
        float radius = body.Height / 2;
        canvas.Round(body, radius, Brush.Fall(body, tone.Light, tone.Base, tone.Deep));
        var shine = Shapes.Box(
            body.Left + radius * .7f, body.Top + body.Height * .16f, body.Width - radius * 1.4f, body.Height * .2f);
        canvas.Round(shine, shine.Height / 2, Brush.Fill(Palette.White.WithAlpha(150)));
    }

    static Picture Switch(string name, Tone tone) => new(name, 148, 72, (canvas, body) =>
    {
        canvas.Round(body.Grow(5), 41, Brush.Fill(tone.Dark));
        canvas.Round(body, 36, Brush.Fall(body, tone.Deep, tone.Base));
    });

    static void Knob(SKCanvas canvas, SKRect body) => Slab.Draw(canvas, body, body.Height / 2,
        new Tone("knob", 0xFFFFFF, 0xE4ECFA, 0xA9B6D6, 0x23285C), 6, 4);
}
