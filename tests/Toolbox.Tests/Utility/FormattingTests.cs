/*
 * Tests how paths are joined and how time spans are written by a pattern, including the errors for
 * patterns that cannot be used.
 */
using System.Text;

namespace Toolbox.Tests.Utility;

public sealed class FormattingTests : RuntimeTest
{
    /// <summary>
    /// The rows are written with '/' and changed to the separator of the platform, so they hold on
    /// each system. An empty first part must not leave a leading separator.
    /// </summary>
    [Theory]
    [InlineData("a/", "/b", "a/b")]
    [InlineData("a", "b", "a/b")]
    [InlineData("a/", "b", "a/b")]
    [InlineData("", "b", "b")]
    public void Paths_join_with_one_separator(string first, string second, string joined) =>
        Assert.Equal(joined.Replace('/', Path.DirectorySeparatorChar),
            PathUtil.Combine(first.Replace('/', Path.DirectorySeparatorChar), second.Replace('/', Path.DirectorySeparatorChar)));

    /// <summary>
    /// 3723 seconds are 1:02:03, and the hour is dropped, not added to the minutes. A lone "h"
    /// means hours here, though TimeSpan.ToString would refuse it as an unknown standard format.
    /// </summary>
    [Theory]
    [InlineData("hh\\:mm\\:ss", 90, "00:01:30")]
    [InlineData("d\\dh\\hm\\ms\\s", 26 * 3600, "1d2h0m0s")]
    [InlineData("mm\\:ss", 3723, "02:03")]   // the hour isn't asked for
    [InlineData("h", 7200, "2")]
    public void Times_show_the_units_that_the_pattern_names(string pattern, int seconds, string expected)
    {
        var sb = new StringBuilder();
        FormattingUtility.Format(TimeSpan.FromSeconds(seconds), new TimeSpanFormat(pattern), sb);
        Assert.Equal(expected, sb.ToString());
    }

    [Fact]
    public void A_pattern_that_can_not_be_used_says_so()
    {
        var error = Assert.Throws<FormatException>(
            () => FormattingUtility.Format(TimeSpan.FromSeconds(90), new TimeSpanFormat("ss q"), new StringBuilder()));
        Assert.Equal("Failed to format 00:01:30 with format \"ss q\"", error.Message);
        // A default format holds no pattern, which counts as a wrong argument and not as a failed
        // format.
        Assert.Throws<ArgumentException>(() => FormattingUtility.Format(default, default, new StringBuilder()));
    }
}
