namespace Foundation;

/// <summary>
/// A duration format: d, h, m and s are units without leading zeros, hh, mm and ss have two digits, fff are milliseconds, and a
/// backslash makes the next character plain text. Units that aren't named are left out.
/// </summary>
public readonly record struct TimeSpanFormat(string Value)
{
    public static readonly TimeSpanFormat M1m_S1s = new(@"m\ms\s");
    public static readonly TimeSpanFormat H1h_M1m_S1s = new(@"h\hm\ms\s");
    public static readonly TimeSpanFormat D1d_H1h_M1m_S1s = new(@"d\dh\hm\ms\s");
    public static readonly TimeSpanFormat M2_S2 = new(@"mm\:ss");
    public static readonly TimeSpanFormat H1_M2_S2 = new(@"h\:mm\:ss");
    public static readonly TimeSpanFormat H2_M2_S2 = new(@"hh\:mm\:ss");
    public static readonly TimeSpanFormat H2_M2_S2_M3 = new(@"hh\:mm\:ss\.fff");
}
