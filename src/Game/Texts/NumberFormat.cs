using System.Globalization;

namespace Core.Texts;

public static class NumberFormat
{
    /// <summary>A chance below this many percent is shown with all its digits, so that it never reads as none.</summary>
    const decimal LeastRoundedPercent = 0.1m;

    static readonly NumberFormatInfo s_spaceGrouped = new() { NumberGroupSeparator = "\u00A0", NumberGroupSizes = [3] };

    /// <summary>1 234 567, which no line break can tear apart.</summary>
    public static string Grouped(long amount) => amount.ToString("N0", s_spaceGrouped);

    /// <summary>"46.155%" as players write it: 46.2%, and in Turkish %46,2.</summary>
    public static string Percent(string exact)
    {
        string number = exact.TrimEnd('%');
        decimal percent = decimal.Parse(number, CultureInfo.InvariantCulture);
        if (percent >= LeastRoundedPercent) number = percent.ToString("0.#", CultureInfo.InvariantCulture);
        return Loc.Get("number.percent", ("n", number.Replace(".", Loc.Get("number.decimal_mark"))));
    }
}
