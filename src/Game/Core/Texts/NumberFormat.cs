using System.Globalization;

namespace Core.Texts;

public static class NumberFormat
{
    static readonly NumberFormatInfo s_spaceGrouped = new() { NumberGroupSeparator = " ", NumberGroupSizes = [3] };

    /// <summary>1 234 567</summary>
    public static string Grouped(long amount) => amount.ToString("N0", s_spaceGrouped);
}
