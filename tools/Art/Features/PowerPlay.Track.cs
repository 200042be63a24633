/*
 * Draws the set pieces of the boardwalk at the place and size the caller gives: boards, railing,
 * poles, pennants, chequered fields and a flag. The methods do not call one another and keep no
 * state, so the caller decides what lies in front. Several draw a wide dark shape and then a
 * narrower light one over it, which leaves an outline.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The boardwalk and what stands along it.</summary>
sealed partial class PowerPlay
{
    /// <summary>Boards that lie across the way.</summary>
    static void Planks(SKCanvas canvas, SKRect area, float width)
    {
        // The fixed seed gives the same shades on every call, one draw per board from the left.
        var (wood, random) = (Seaside.Wood, new Random(5));
        canvas.DrawRect(area, Brush.Fill(wood.Deep));
        for (float x = area.Left; x < area.Right; x += width)
        {
            // Boards leave 3 of the dark ground between them, and the last is cut at the right
            // edge: from 40 to 1040 at width 62 it starts at 1032 and is 5 wide.
            var board = new SKRect(x + 1.5f, area.Top, MathF.Min(area.Right, x + width) - 1.5f, area.Bottom);
            // Shade lies between .15 and .45, so the foot with .4 more stays below 1.
            float shade = .15f + .3f * random.NextSingle();
            canvas.Round(board, 4, Brush.Fall(board, Mix(wood.Light, wood.Base, shade), Mix(wood.Light, wood.Base, shade + .4f)));
            foreach (float y in new[] { area.Top + width * .3f, area.Bottom - width * .3f })
                canvas.DrawCircle(board.MidX, y, width * .055f, Brush.Fill(wood.Deep.WithAlpha(170)));
        }
    }

    static void Railing(SKCanvas canvas, float left, float right, float foot, float scale)
    {
        // The dark pass covers posts and rails before the white one starts; mixed together, dark
        // rails would cut across white posts.
        foreach (var (colour, width) in new[] { (Blue.Deep, 17f), (White, 11f) })
        {
            for (float x = left + 40 * scale; x < right; x += 75 * scale)
                canvas.DrawLine(x, foot - 76 * scale, x, foot, Brush.Line(colour, width * scale));
            foreach (int height in new[] { 34, 70 })
                canvas.DrawLine(
                    left, foot - height * scale, right, foot - height * scale, Brush.Line(colour, width * scale * .85f));
        }
    }

    static void Pole(SKCanvas canvas, float x, float top, float foot)
    {
        var pole = new SKRect(x - 14, top, x + 14, foot);
        canvas.Round(pole.Grow(4), 10, Brush.Fill(Coral.Dark));
        canvas.Within(pole, 8, () =>
        {
            canvas.DrawRect(pole, Brush.Fill(White));
            // Stripes go on past the foot because a slanted one centred just below it still
            // reaches about 23 up into the pole; Within cuts off the rest.
            for (float y = top; y < foot + 40; y += 60) canvas.DrawLine(x - 24, y + 14, x + 24, y - 14, Brush.Line(Coral.Base, 26));
            canvas.DrawRect(pole with { Left = x + 5 }, Brush.Fill(Ink.WithAlpha(40)));
        });
        canvas.DrawCircle(x, top - 8, 26, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(x, top - 8, 22, Brush.Radial(x - 7, top - 16, 32, [White, Sun.Light, Sun.Base, Sun.Deep]));
    }

    static void Bunting(SKCanvas canvas, SKPoint from, SKPoint to, float sag, int count)
    {
        // A parabola: 4t(1 - t) is 0 at both ends and 1 in the middle, so there the string hangs
        // exactly sag below the straight line.
        SKPoint At(float t) => new(float.Lerp(from.X, to.X, t), float.Lerp(from.Y, to.Y, t) + 4 * sag * t * (1 - t));
        for (int i = 0; i < count; i++)
        {
            SKPoint a = At((i + .12f) / count), b = At((i + .88f) / count);
            var tone = new[] { Sun, Coral, Mint, Pink }[i % 4];
            using var pennant = Shapes.Polygon(a, b, new((a.X + b.X) / 2, (a.Y + b.Y) / 2 + 48));
            canvas.DrawPath(pennant, Brush.Line(tone.Dark, 6));
            canvas.DrawPath(pennant, Brush.Fall(a.Y, a.Y + 48, tone.Light, tone.Base));
        }

        for (int i = 0; i < 24; i++) canvas.DrawLine(At(i / 24f), At((i + 1) / 24f), Brush.Line(White, 5));
    }

    static void Chequer(SKCanvas canvas, SKRect area, float square)
    {
        canvas.DrawRect(area, Brush.Fill(White));
        for (int row = 0; row * square < area.Height; row++)
        {
            // Starting at row % 2 puts the ink where row + column is even. The .5 prevents an
            // extra column when rounding leaves the width a hair over a whole number of squares.
            for (int column = row % 2; column * square < area.Width - .5f; column += 2)
                canvas.DrawRect(Shapes.Box(area.Left + column * square, area.Top + row * square, square, square), Brush.Fill(Ink));
        }
    }

    /// <summary>Stands on the point; 180 high at scale 1.</summary>
    static void Flag(SKCanvas canvas, float x, float y, float turn, float scale) => canvas.At(x, y, () =>
    {
        static SKPoint Cloth(float u, float v) => new(4 + u * 31, -160 + v * 31 - 9 * MathF.Sin(u * 1.5f));
        foreach (bool isOutline in new[] { true, false })
        {
            for (int cell = 0; cell < 12; cell++)
            {
                // The quotient is the row and the remainder the column of a grid 4 wide and 3
                // high: cell 6 is row 1, column 2.
                var (v, u) = Math.DivRem(cell, 4);
                using var square = Shapes.Polygon(
                    Cloth(u, v), Cloth(u + .5f, v), Cloth(u + 1, v), Cloth(u + 1, v + 1), Cloth(u + .5f, v + 1), Cloth(u, v + 1));
                canvas.DrawPath(square, isOutline ? Brush.Line(Ink, 11) : Brush.Fill((u + v) % 2 == 0 ? White : Mint.Deep));
            }
        }

        canvas.DrawLine(0, -8, 0, -164, Brush.Line(Sun.Dark, 17));
        canvas.DrawLine(0, -8, 0, -164, Brush.Line(Sun.Base, 9));
        canvas.DrawCircle(0, -166, 14, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(0, -166, 10, Brush.Fill(Sun.Light));
    }, turn, scale);
}
