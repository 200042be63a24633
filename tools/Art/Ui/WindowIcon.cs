using Art.Atlas;
using Art.Icons;
using Art.Look;
using SkiaSharp;

namespace Art.Ui;

/// <summary>The picture of the game's window and of its program file: the ball on a tile of sky.</summary>
static class WindowIcon
{
    const int Size = 256;

    public static void Write() => PictureFile.Write("art/window", new Picture("window", Size, Size, Draw));

    static void Draw(SKCanvas canvas, SKRect body)
    {
        var tile = Shapes.Around(body.MidX, body.MidY, 236, 236);
        canvas.Round(tile.Grow(8), 64, Brush.Fill(Palette.Blue.Dark));
        canvas.Round(tile, 56, Brush.Fall(tile, Palette.Blue.Light, Palette.Blue.Base, Palette.Blue.Deep));
        canvas.Within(
            tile, 56, () => canvas.At(body.MidX, body.MidY, () => Basics.Rays(canvas, Shapes.Around(0, 0, 380, 380), 12)));
        canvas.Part(body.MidX, body.MidY, 196, Balls.Face);
    }
}
