using System.Globalization;

namespace Core.Texts;

public static class NumberFormat
{
    static readonly NumberFormatInfo s_spaceGrouped = new() { NumberGroupSeparator = "\u00A0", NumberGroupSizes = [3] };

    /// <summary>1 234 567, which no line break can tear apart.</summary>
    public static string Grouped(long amount) => amount.ToString("N0", s_spaceGrouped);
}
