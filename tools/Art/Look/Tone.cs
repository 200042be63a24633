using SkiaSharp;

namespace Art.Look;

/// <summary>Four steps of one hue: light (top of a face), base, deep (lip and shaded side), dark (rim and outlines).</summary>
readonly record struct Tone(string Name, SKColor Light, SKColor Base, SKColor Deep, SKColor Dark)
{
    public Tone(string name, uint light, uint middle, uint deep, uint dark)
        : this(name, Palette.Rgb(light), Palette.Rgb(middle), Palette.Rgb(deep), Palette.Rgb(dark))
    {
    }
}
