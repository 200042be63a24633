/*
 * Makes a body look raised by stacking rounded rectangles from back to front. The whole body is
 * painted in deeper shades, then a shorter face covers all but a strip at the foot, which is the
 * lip. The layers are measured from body, lip and rim, so changing one of these moves what depends
 * on it.
 */
using SkiaSharp;

namespace Art.Look;

/// <summary>The body that buttons, tabs and boosters share: shadow, dark rim, lip, face, gloss.</summary>
static class Slab
{
    public static void Draw(SKCanvas canvas, SKRect body, float radius, Tone tone, float lip, float rim = 5,
        bool pressed = false, bool shadow = true)
    {
        // The top moves down by .7 of the lip and .3 of it remains, so the face keeps its height
        // and the foot stays put: a lip of 10 gives 7 and 3.
        if (pressed)
        {
            body.Top += lip * .7f;
            lip *= .3f;
        }
        if (shadow) canvas.Round(body.Lower(10).Grow(rim - 1), radius + rim, Brush.Soft(Palette.Ink.WithAlpha(95), 9));
        canvas.Round(body.Grow(rim), radius + rim, Brush.Fill(tone.Dark));
        canvas.Round(body, radius, Brush.Fall(body, tone.Base, tone.Deep));

        var face = new SKRect(body.Left, body.Top, body.Right, body.Bottom - lip);
        canvas.Round(face, radius, Brush.Fall(face, tone.Light, Palette.Mix(tone.Light, tone.Base, .6f), tone.Base));
        Gloss(canvas, face, radius);
    }

    /// <summary>A bright line inside the upper edge, fading down the sides.</summary>
    static void Gloss(SKCanvas canvas, SKRect face, float radius)
    {
        float inset = MathF.Max(4, face.Height * .06f);
        float width = MathF.Max(2.5f, face.Height * .035f);
        var light = Brush.Fall(face.Top, face.Top + face.Height * .55f, Palette.White.WithAlpha(230), Palette.White.WithAlpha(0));
        canvas.Round(face.Grow(-inset), MathF.Max(2, radius - inset), light.AsLine(width));
    }
}
