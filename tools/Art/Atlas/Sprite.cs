using SkiaSharp;

namespace Art.Atlas;

/// <summary>Pixels on each side of a sprite.</summary>
readonly record struct Sides(int Left, int Bottom, int Right, int Top)
{
    public override string ToString() => $"{Left} {Bottom} {Right} {Top}";
}

/// <summary>A finished picture: its pixels with straight alpha, trimmed to what is painted.</summary>
sealed record Sprite(string Name, SKBitmap Pixels, int Scale, Sides Outset, Sides Border);
