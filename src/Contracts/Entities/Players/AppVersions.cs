/*
 * Validates dotted versions, compares them and turns them into sortable text. Compare and SortKey
 * both read segments through NextSegment, which treats missing ones as 0, so the two agree on
 * valid versions.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace ZarederIdeve.Contracts.Entities.Players;

/// <summary>Versions such as "1.10.2".</summary>
public static class AppVersions
{
    public const int MaxSegments = 5;
    public const int MaxSegmentDigits = 6;
    /// <summary>
    /// Five segments of six digits and four dots make 34 characters, so this only stops overlong
    /// text before it is split.
    /// </summary>
    public const int MaxLength = 35;

    /// <summary>
    /// Refuses null, "", "1..2" and "1.2-beta". Only ASCII digits pass, as NextSegment relies on
    /// them.
    /// </summary>
    public static bool IsValid([NotNullWhen(true)] string? version) =>
        version is { Length: <= MaxLength }
        && version.Split('.') is { Length: <= MaxSegments } segments
        && segments.All(segment => segment.Length is > 0 and <= MaxSegmentDigits && segment.All(char.IsAsciiDigit));

    /// <summary>-1, 0 or 1. Missing segments count as 0, so 1.2 is 1.2.0.</summary>
    public static int Compare(string left, string right)
    {
        for (int l = 0, r = 0; l < left.Length || r < right.Length;)
        {
            // Compares numbers, not text: 1.10 against 1.9 gives 1 and then 10 against 9, so 1.
            // Neither argument is validated here.
            int order = NextSegment(left, ref l).CompareTo(NextSegment(right, ref r));
            if (order != 0) return order;
        }

        return 0;
    }

    /// <summary>A text whose ordinal order is that of the versions; null for an invalid one.</summary>
    public static string? SortKey(string? version)
    {
        // "1.10.2" gives "000001.000010.000002.000000.000000". Changing either limit changes the
        // keys, so they no longer compare with stored ones.
        if (!IsValid(version)) return null;
        var segments = new string[MaxSegments];
        for (int i = 0, index = 0; i < MaxSegments; i++)
            segments[i] = NextSegment(version, ref index).ToString(CultureInfo.InvariantCulture).PadLeft(MaxSegmentDigits, '0');
        return string.Join('.', segments);
    }

    /// <summary>
    /// Moves index past the next dot; at the end of the text it returns 0 and leaves index alone.
    /// </summary>
    static long NextSegment(string version, ref int index)
    {
        long value = 0;
        while (index < version.Length)
        {
            char next = version[index++];
            if (next == '.') break;
            value = value * 10 + (next - '0');
        }

        return value;
    }
}
