using System.Buffers.Binary;
using Art.Atlas;
using Art.Icons;
using Art.Look;
using SkiaSharp;

namespace Art.Ui;

/// <summary>The picture of the game's window and of its program file: the ball on a tile of sky.</summary>
static class WindowIcon
{
    const int Size = 256;

    /// <summary>Windows is bad at making pictures smaller, and shows the program file's in all of these sizes.</summary>
    static readonly int[] s_windowsSizes = [Size, 48, 32, 16];

    static readonly Picture s_picture = new("window", Size, Size, Draw);

    public static void Write()
    {
        PictureFile.Write("art/window", s_picture);
        WriteForWindows();
        WriteForMac();
    }

    static void WriteForWindows()
    {
        var pictures = s_windowsSizes.Select(Encode).ToList();
        using var file = Create("window.ico");
        foreach (short value in (short[])[0, 1, (short)pictures.Count]) file.Write(value);
        int place = 6 + 16 * pictures.Count;
        foreach (var (size, picture) in s_windowsSizes.Zip(pictures))
        {
            file.Write([(byte)size, (byte)size, 0, 0, 1, 0, 32, 0]); // 256 is written as 0
            file.Write(picture.Length);
            file.Write(place);
            place += picture.Length;
        }

        pictures.ForEach(file.Write);
    }

    static void WriteForMac()
    {
        byte[] picture = Encode(Size);
        using var file = Create("window.icns");
        file.Write("icns"u8);
        file.Write(BinaryPrimitives.ReverseEndianness(16 + picture.Length));
        file.Write("ic08"u8);
        file.Write(BinaryPrimitives.ReverseEndianness(8 + picture.Length));
        file.Write(picture);
    }

    static BinaryWriter Create(string name) => new(File.Create(Path.Combine(Folders.Content, "..", "src", "Desktop", name)));

    static byte[] Encode(int size)
    {
        using var pixels = PictureFile.Draw(s_picture, size / (float)Size);
        using var png = pixels.Encode(SKEncodedImageFormat.Png, quality: 100);
        return png.ToArray();
    }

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
