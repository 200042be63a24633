using Art.Atlas;
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Scenery;

/// <summary>
/// A window full of sky, sea and sand at some time of day. It is soft, so it needs few pixels; sharp things go on top.
/// </summary>
sealed record Seascape(uint[] Sky, uint[] Sea, SKColor Light, SKColor SandTint)
{
    public const float Horizon = 1010;

    const float Resolution = .45f;

    /// <summary>In pixels of the design, with x counted from the middle.</summary>
    static readonly SKRect s_view = new(-1728, 0, 1728, 1920);

    public static readonly Seascape Noon = new(
        [0x1479DC, 0x2FA8F2, 0x7DD6FB, 0xD4F3FD, 0xFFF3D0], [0x6FE0EE, 0x2CB4E6, 0x3BC8DE], Rgb(0xFFF3B0, 200), White);

    public static readonly Seascape Sunset = new(
        [0x5B4BC8, 0xA765D6, 0xFF8FA8, 0xFFB878, 0xFFE89A], [0xFFC08E, 0xB07BD6, 0x5FA6DE], Rgb(0xFFE9A0, 230), Rgb(0xFFDCC8));

    public static readonly Seascape Night = new(
        [0x141A4E, 0x1F2C80, 0x33459F, 0x5562C0, 0x9483D8], [0x6C78D0, 0x27409C, 0x2A6CB8], Rgb(0xBFD4FF, 130), Rgb(0xB4B4FF));

    /// <param name="light">Where the sun or the moon stands.</param>
    /// <param name="shore">Where the sand begins.</param>
    public Picture Paint(string name, SKPoint light, float shore, Action<SKCanvas> far, Action<SKCanvas> near) =>
        new(name, s_view.Width * Resolution, s_view.Height * Resolution, (canvas, body) => canvas.At(body.MidX, 0, () =>
        {
            canvas.DrawRect(Band(0, Horizon + 10), Brush.Fall(0, Horizon, [.. Sky.Select(colour => Rgb(colour))]));
            canvas.Glow(light.X, light.Y, 720, Light);
            far(canvas);
            canvas.Hills(Band(Horizon - 70, Horizon + 4), 170, 1.4f, Mix(Rgb(Sky[^2]), Rgb(Sea[1]), .35f), Rgb(Sea[0]));
            canvas.Sea(Band(Horizon, shore + 60), [.. Sea.Select(colour => Rgb(colour))]);
            canvas.SaveLayer(new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(SandTint, SKBlendMode.Modulate) });
            canvas.Sand(Band(shore, s_view.Bottom));
            near(canvas);
            canvas.Restore();
        }, scale: Resolution));

    static SKRect Band(float top, float foot) => new(s_view.Left, top, s_view.Right, foot);
}
