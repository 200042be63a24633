/*
 * Keeps the shared colours and tones in static fields, with two helpers that make and blend
 * colours. Static fields are initialised from top to bottom, so the single tones must stand above
 * Bright, and Bright above All; otherwise the lists would be built from fields not yet set.
 */
using SkiaSharp;

namespace Art.Look;

/// <summary>Every colour on the screen comes from here.</summary>
static class Palette
{
    public static readonly SKColor White = SKColors.White;
    public static readonly SKColor Ink = Rgb(0x23285C);
    public static readonly SKColor Sheet = Rgb(0xFFF8E7);
    public static readonly SKColor SheetLow = Rgb(0xFFF1D3);
    public static readonly SKColor SheetDeep = Rgb(0xF6E5C3);
    public static readonly SKColor SheetLine = Rgb(0xE8D3A8);
    public static readonly SKColor PillTop = Rgb(0x1F3F8F);
    public static readonly SKColor PillFoot = Rgb(0x2F5FBE);
    public static readonly SKColor PillOutline = Rgb(0x14285F);
    public static readonly SKColor TrackTop = Rgb(0x343B7C);
    public static readonly SKColor TrackFoot = Rgb(0x4C56A3);

    public static readonly Tone Green = new("green", 0xA8EE5A, 0x4FC32B, 0x2C8F22, 0x17591F);
    public static readonly Tone Blue = new("blue", 0x7BDCFF, 0x2A9DF0, 0x1C6CC4, 0x153F85);
    public static readonly Tone Sun = new("sun", 0xFFE873, 0xFFB61E, 0xE07F10, 0x8A4306);
    public static readonly Tone Coral = new("coral", 0xFF9D86, 0xF4503F, 0xBE2C36, 0x741730);
    public static readonly Tone Grape = new("grape", 0xD6A2FF, 0x9A55EE, 0x6A32B8, 0x3F1C7D);
    public static readonly Tone Mint = new("mint", 0x9BF3DD, 0x24C4A9, 0x128C83, 0x0B5458);
    public static readonly Tone Pink = new("pink", 0xFFB6D9, 0xF5609F, 0xBC3377, 0x701B50);
    public static readonly Tone Grey = new("grey", 0xE3E7F1, 0xB2BACF, 0x848CA8, 0x535B7A);

    /// <summary>The tones of things in use; grey is for what is locked.</summary>
    public static readonly Tone[] Bright = [Green, Blue, Sun, Coral, Grape, Mint, Pink];

    public static readonly Tone[] All = [.. Bright, Grey];

    /// <summary>
    /// The numbers are written without alpha, so opaque bits are added first and WithAlpha then
    /// sets the wanted value: Rgb(0xD99A4A, 90) keeps the three colour bytes and gets alpha 90.
    /// </summary>
    public static SKColor Rgb(uint rgb, byte alpha = 255) => new SKColor(rgb | 0xFF000000).WithAlpha(alpha);

    /// <summary>
    /// Blends each channel, alpha too, in a straight line. A share of 0 gives the first colour and
    /// 1 the second; a channel going from 100 to 200 at .6 becomes 160.
    /// </summary>
    public static SKColor Mix(SKColor from, SKColor to, float share)
    {
        byte Step(byte a, byte b) => (byte)MathF.Round(a + (b - a) * share);
        return new(Step(from.Red, to.Red), Step(from.Green, to.Green), Step(from.Blue, to.Blue), Step(from.Alpha, to.Alpha));
    }
}
