/*
 * Draws the parrot from body, wing and head, with a drawn origin for every part so that it can be
 * moved by itself. CheeringParrot puts the parts together with both wings raised; the order there
 * decides which part hides the joints of the others. Head has two faces, chosen by a flag, and
 * finishes with CaptainsCap.
 */
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The parrot in the hub, in the parts that its clips move.</summary>
sealed partial class PushTheTempo
{
    static void Body(SKCanvas canvas)
    {
        // The tail comes before the body, which hides the upper ends of the feathers. The yellow
        // one is last, over the two blue ones.
        foreach (var (turn, tone) in new[] { (-20, Blue), (20, Blue), (0, Sun) })
            canvas.At(0, 10, () => canvas.Inked(Svg("M-13 0Q-24 70 0 92Q24 70 13 0Z"), tone, rim: 7), turn);
        canvas.Inked(Svg("M-42-96Q-76-40-62 6Q-48 48 0 48Q48 48 62 6Q76-40 42-96Z"), Coral, () =>
        {
            canvas.DrawOval(0, -8, 42, 52, Brush.Fall(-60, 44, Sun.Light, Sun.Base));
            canvas.DrawPath(Svg("M-24-22q8 12 16 0q8 12 16 0q8 12 16 0M-16 4q8 12 16 0q8 12 16 0"), Brush.Line(Sun.Deep, 3.5f));
        });
        foreach (int x in new[] { -34, -22, 22, 34 }) canvas.Inked(Shapes.Around(x, 50, 13, 26), 6, Sun, rim: 5);
    }

    /// <summary>The left one, hanging from its shoulder at the upper right.</summary>
    static void Wing(SKCanvas canvas) => canvas.Inked(
        Svg("M22-66Q-30-62-40 10Q-44 46-34 54Q-22 52-18 40Q-16 68-2 68Q8 62 10 44Q18 58 28 50Q46-20 22-66Z"), Blue, () =>
        {
            // These bands are wider than the wing and rely on Inked to keep them within its
            // outline. The coral one has the same scalloped edge 28 units higher, which leaves a
            // yellow stripe below it.
            canvas.DrawPath(Svg("M-50-80H50V10q-14 22-28 2q-14 20-28-2q-14 16-34-8Z"), Brush.Fill(Sun.Base));
            canvas.DrawPath(
                Svg("M-50-80H50V-18q-14 22-28 2q-14 20-28-2q-14 16-34-8Z"), Brush.Fall(-66, 0, Coral.Light, Coral.Base));
        });

    static void Head(SKCanvas canvas, bool isGlad)
    {
        canvas.Inked(Svg("M0-46Q78-44 82 34Q82 102 0 104Q-82 102-82 34Q-78-44 0-46Z"), Coral);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.DrawOval(side * 36, 26, 31, 35, Brush.Fill(White));
            canvas.DrawOval(side * 56, 68, 14, 9, Brush.Fill(Pink.Light));
            if (isGlad)
            {
                // Angles run clockwise from the right, so 195 to 345 passes over the top: a
                // closed, smiling eye in place of pupil and glint.
                canvas.DrawArc(Shapes.Around(side * 36, 32, 32, 32), 195, 150, false, Brush.Line(Ink, 8));
                continue;
            }

            canvas.DrawOval(side * 33, 26, 15, 19, Brush.Fill(Ink));
            // The shift of 5 is not mirrored, so both glints sit on the left of their pupils, at
            // -38 and 28.
            canvas.DrawCircle(side * 33 - 5, 18, 6, Brush.Fill(White));
        }

        // Comes before the beak, so just what sticks out shows as the open mouth: down to 106 when
        // glad, 14 below the beak's tip.
        canvas.DrawOval(0, isGlad ? 82 : 72, 19, isGlad ? 24 : 18, Brush.Fill(Coral.Dark));
        canvas.Inked(Svg("M-25 52Q-22 30 0 30Q22 30 25 52Q22 76 0 92Q-22 76-25 52Z"), Sun, rim: 6);
        canvas.DrawPath(Svg("M-14 50Q-12 40-3 39"), Brush.Line(White.WithAlpha(200), 4));
        canvas.At(6, -34, () => CaptainsCap(canvas), turn: 7);
    }

    static void CaptainsCap(SKCanvas canvas)
    {
        var cloth = Grey with { Light = White, Base = White, Dark = Blue.Dark };
        canvas.Inked(Svg("M-54-8Q-88-40-60-54Q0-82 60-54Q88-40 54-8Z"), cloth);
        canvas.Inked(Svg("M-56-16Q0-30 56-16L62 6Q0 26-62 6Z"), Blue with { Light = Blue.Base, Base = Blue.Deep });
        canvas.DrawPath(Svg("M-54-4Q0-16 54-4"), Brush.Line(Sun.Light, 5));
        canvas.Inked(Shapes.Star(0, -42, 17, 9), Sun, rim: 4);
    }

    /// <summary>Around its neck.</summary>
    static void CheeringParrot(SKCanvas canvas)
    {
        // The inner shift brings the shoulder to the origin, so the turn of 100 degrees swings the
        // wing about it, outwards and slightly up.
        void RaisedWing() => canvas.At(-52, 14, () => canvas.At(-20, 52, () => Wing(canvas)), turn: 100);
        RaisedWing();
        canvas.Mirrored(RaisedWing);
        canvas.At(0, 84, () => Body(canvas));
        canvas.At(0, -82, () => Head(canvas, isGlad: true));
    }
}
