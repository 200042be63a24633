using Art.Icons;
using Art.Look;
using SkiaSharp;

namespace Art.Ui;

/// <summary>The picture of the game's window and of its program file: the ball on a tile of sky.</summary>
static class WindowIcon
{
    const int Size = 256;

    public static void Write()
    {
        using var surface = SKSurface.Create(new SKImageInfo(Size, Size));
        var canvas = surface.Canvas;
        var tile = Shapes.Around(Size / 2, Size / 2, 236, 236);
        canvas.Round(tile.Grow(8), 64, Brush.Fill(Palette.Blue.Dark));
        canvas.Round(tile, 56, Brush.Fall(tile, Palette.Blue.Light, Palette.Blue.Base, Palette.Blue.Deep));
        canvas.Within(
            tile, 56, () => canvas.At(Size / 2, Size / 2, () => Basics.Rays(canvas, Shapes.Around(0, 0, 380, 380), 12)));
        canvas.Part(Size / 2, Size / 2, 196, Balls.Face);

        using var image = surface.Snapshot();
        using var png = image.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(Folders.Content, "art", "window.png"), png.ToArray());
    }
}
