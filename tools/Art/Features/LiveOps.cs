using Art.Atlas;
using Art.Look;
using static Art.Look.Palette;

namespace Art.Features;

/// <summary>What the events share: the discs of the ranks, and the clock of the countdowns.</summary>
sealed class LiveOps : FeatureArt
{
    static readonly Tone s_bronze = new("bronze", 0xFFC79A, 0xE08A4C, 0xB05E2A, 0x6E3410);

    protected override IEnumerable<Picture> Sprites() =>
    [
        Rank("rank-gold", Sun), Rank("rank-silver", Grey), Rank("rank-bronze", s_bronze), Rank("rank", Grape),
        Rank("rank-own", Mint),
        Clock(), Hand(),
    ];

    /// <summary>A stopwatch without its hand; the dial's middle lies 5 below the picture's.</summary>
    static Picture Clock() => new("clock", 86, 86, (canvas, _) =>
    {
        canvas.DrawRoundRect(36, 4, 14, 14, 2, 2, Brush.Fill(Sun.Dark));
        canvas.DrawRoundRect(29, 0, 28, 12, 5, 5, Brush.Fill(Sun.Dark));
        canvas.DrawRoundRect(32, 2.5f, 22, 6.5f, 3, 3, Brush.Fall(2, 9, Sun.Light, Sun.Base));
        canvas.DrawCircle(43, 48, 38, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(43, 48, 34.5f, Brush.Fall(12, 84, White, Sun.Light, Sun.Base, Sun.Deep));
        canvas.DrawCircle(43, 48, 28, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(43, 48, 26.5f, Brush.Fall(20, 50, Grey.Light, White));
        for (int hour = 0; hour < 12; hour++)
        {
            var (sin, cos) = MathF.SinCos(hour * MathF.Tau / 12);
            canvas.DrawCircle(43 + 22 * sin, 48 - 22 * cos, hour % 3 == 0 ? 2.2f : 1.1f, Brush.Fill(Blue.Dark));
        }
    })
    { Scale = 2 };

    static Picture Hand() => new("clock-hand", 56, 56, (canvas, _) =>
    {
        canvas.DrawLine(28, 33, 28, 11, Brush.Line(Coral.Base, 5));
        canvas.DrawCircle(28, 28, 5, Brush.Fill(Coral.Deep));
        canvas.DrawCircle(28, 28, 2, Brush.Fill(White));
    })
    { Scale = 2 };

    static Picture Rank(string name, Tone tone) => new(name, 76, 76, (canvas, _) =>
    {
        canvas.DrawCircle(38, 38, 38, Brush.Fill(tone.Dark));
        canvas.DrawCircle(38, 38, 34.5f, Brush.Fall(0, 76, White, tone.Light, tone.Deep));
        canvas.DrawCircle(38, 38, 28, Brush.Fall(10, 66, tone.Deep, tone.Base, tone.Base));
    })
    { Scale = 2 };
}
