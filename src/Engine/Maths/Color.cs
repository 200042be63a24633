using System.Globalization;
using System.Numerics;

namespace Engine.Maths;

/// <summary>Red, green, blue and opacity, each from 0 to 1 in the usual screen encoding (sRGB).</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    /// <summary>Eight bits a channel, red in the lowest: the byte order of vertices and pictures.</summary>
    public uint ToRgba32() => (uint)ToByte(R) | (uint)ToByte(G) << 8 | (uint)ToByte(B) << 16 | (uint)ToByte(A) << 24;

    /// <summary>As <see cref="ToRgba32"/>, multiplied by the opacity: what blending expects.</summary>
    public uint ToPremultipliedRgba32() => new Color(R * A, G * A, B * A, A).ToRgba32();

    public static Color FromRgba32(uint rgba) => FromBytes((byte)rgba, (byte)(rgba >> 8), (byte)(rgba >> 16), (byte)(rgba >> 24));

    public static Color FromBytes(byte r, byte g, byte b, byte a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public Vector4 ToVector4() => new(R, G, B, A);

    /// <summary>Without opacity, as amounts of light that can be added and multiplied.</summary>
    public Vector3 ToLinear() => new(MathF.Pow(R, 2.2f), MathF.Pow(G, 2.2f), MathF.Pow(B, 2.2f));

    public static Color FromVector4(Vector4 v) => new(v.X, v.Y, v.Z, v.W);

    public static Color Lerp(Color from, Color to, float t) =>
        FromVector4(Vector4.Lerp(from.ToVector4(), to.ToVector4(), Math.Clamp(t, 0, 1)));

    public static Color operator *(Color a, Color b) => FromVector4(a.ToVector4() * b.ToVector4());

    public static Color operator *(Color color, float factor) => FromVector4(color.ToVector4() * factor);

    /// <summary>Reads "#RGB", "#RRGGBB" or "#RRGGBBAA"; the number sign may be missing.</summary>
    public static bool TryParse(ReadOnlySpan<char> hex, out Color color)
    {
        color = default;
        if (hex.StartsWith('#')) hex = hex[1..];
        if (!uint.TryParse(hex, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint bits)) return false;
        switch (hex.Length)
        {
            case 3: color = FromBytes(Twice(bits >> 8), Twice(bits >> 4), Twice(bits)); return true;
            case 6: color = FromBytes((byte)(bits >> 16), (byte)(bits >> 8), (byte)bits); return true;
            case 8: color = FromBytes((byte)(bits >> 24), (byte)(bits >> 16), (byte)(bits >> 8), (byte)bits); return true;
            default: return false;
        }

        static byte Twice(uint digit) => (byte)((digit & 15) * 17);
    }

    public static Color Parse(ReadOnlySpan<char> hex) =>
        TryParse(hex, out var color)
            ? color
            : throw new FormatException($"\"{hex}\" is not a colour such as #FFB61E or #FFB61E80.");

    /// <summary>"#RRGGBB", and two digits more if it isn't opaque.</summary>
    public override string ToString()
    {
        string rgb = $"#{ToByte(R):X2}{ToByte(G):X2}{ToByte(B):X2}";
        return ToByte(A) == 255 ? rgb : rgb + ToByte(A).ToString("X2", CultureInfo.InvariantCulture);
    }

    static byte ToByte(float channel) => (byte)MathF.Round(Math.Clamp(channel, 0, 1) * 255);
}
