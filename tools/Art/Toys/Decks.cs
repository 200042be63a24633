using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Toys;

/// <summary>
/// What the cannon stands on, one for each arena: a round deck seen from above. It lies flat on the ground and is looked at
/// at a slant, so its side is drawn as long as it has to be to look thick.
/// </summary>
static class Decks
{
    const float Size = 512, Radius = 216, Thickness = 64, Plank = 62;

    public static IEnumerable<Picture> All() =>
    [
        Make("meadow", new("oak", 0xFFD79A, 0xE79C50, 0xB0642A, 0x5E2F10)),
        Make("water", new("boat", 0xFFFFFF, 0xD8E7F7, 0x93AED3, 0x2F5590)),
        Make("desert", new("clay", 0xFFD9B0, 0xF09A6A, 0xBE5F44, 0x6B2A24)),
    ];

    static Picture Make(string name, Tone tone) =>
        new("deck-" + name, Size, Size, (canvas, body) => Draw(canvas, body.MidX, body.MidY - Thickness / 2, tone));

    static void Draw(SKCanvas canvas, float x, float y, Tone tone)
    {
        var shadow = Shapes.Around(x + 10, y + Thickness + 6, Radius * 2.04f, Radius * 2.04f);
        canvas.DrawOval(shadow, Brush.Soft(Palette.Ink.WithAlpha(80), 7));
        for (float lower = Thickness; lower > 0; lower -= 1)
            canvas.DrawCircle(x, y + lower, Radius, Brush.Fill(Palette.Mix(tone.Deep, tone.Dark, lower / Thickness)));
        canvas.DrawCircle(x, y, Radius, Brush.Fall(y - Radius, y + Radius, tone.Base, tone.Light));

        float inner = Radius - 26;
        canvas.DrawCircle(x, y, inner + 5, Brush.Fill(tone.Deep));
        canvas.Within(Shapes.Around(x, y, inner * 2, inner * 2), inner, () => Planks(canvas, x, y, inner, tone));
        canvas.DrawOval(Shapes.Around(x + 26, y + 8, 250, 190), Brush.Soft(Palette.Ink.WithAlpha(95), 16));
    }

    /// <summary>Planks that run away from the player, each a little different from its neighbours.</summary>
    static void Planks(SKCanvas canvas, float x, float y, float radius, Tone tone)
    {
        var random = new Random(4);
        for (float left = x - Plank * 3.5f; left < x + radius; left += Plank)
        {
            var face = Palette.Mix(tone.Light, tone.Base, .15f + .4f * random.NextSingle());
            canvas.DrawRect(Shapes.Box(left, y - radius, Plank, radius * 2), Brush.Fill(face));
            canvas.DrawRect(Shapes.Box(left, y - radius, 5, radius * 2), Brush.Fill(Palette.White.WithAlpha(90)));
            canvas.DrawRect(Shapes.Box(left + Plank - 4, y - radius, 4, radius * 2), Brush.Fill(tone.Deep));
        }
    }
}
