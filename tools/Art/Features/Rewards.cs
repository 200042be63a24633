/*
 * Lays twelve square frames side by side in one strip, in which a coin makes half a turn; both of
 * its sides carry the same picture, so the frame after the last would be the first again.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using SkiaSharp;

namespace Art.Features;

/// <summary>The coin that flies into counters: half a turn as a row of frames.</summary>
sealed class Rewards : FeatureArt
{
    const int Frames = 12, FrameSize = 144;
    const float Thickness = 15;

    protected override IEnumerable<Picture> Sprites() =>
    [
        new("coin-spin", Frames * FrameSize, FrameSize, (canvas, _) =>
        {
            for (int i = 0; i < Frames; i++)
            {
                float angle = MathF.PI * i / Frames;
                canvas.At((i + .5f) * FrameSize, FrameSize / 2f, () => TurnedCoin(canvas, angle), turn: 14, scale: 1.2f);
            }
        }),
    ];

    static void TurnedCoin(SKCanvas canvas, float angle)
    {
        // The floor keeps an edge-on coin 8 units in half-width, so the inset of 3.5 still leaves
        // 4.5 to fill.
        float width = MathF.Max(.16f, MathF.Abs(MathF.Cos(angle)));
        // Past a quarter turn the rim shows on the other side, so the sign flips: 45 degrees gives
        // 10.6, 135 degrees gives -10.6.
        float depth = Thickness * MathF.Sin(angle) * (angle < MathF.PI / 2 ? 1 : -1);
        var edge = Brush.Fall(-50, 50, Palette.Sun.Light, Palette.Sun.Base, Palette.Sun.Deep);
        foreach (var (paint, inset) in new[] { (Brush.Fill(Palette.Rgb(0x9A4B07)), 0f), (edge, 3.5f) })
        {
            for (float share = -.5f; share <= .5f; share += .0625f)
                canvas.DrawOval(depth * share, 0, 50 * width - inset, 50 - inset, paint);
        }

        canvas.At(-depth / 2, 0, () =>
        {
            canvas.Scale(width, 1);
            Coins.Coin(canvas);
        });
    }
}
