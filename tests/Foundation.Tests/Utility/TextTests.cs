using System.Text;

namespace Foundation.Tests.Utility;

public sealed class TextTests
{
    [Theory]
    [InlineData("a/", "/b", "a/b")]
    [InlineData("a", "b", "a/b")]
    [InlineData("a/", "b", "a/b")]
    [InlineData("", "b", "b")]
    public void Paths_join_with_one_separator(string first, string second, string joined) =>
        Assert.Equal(joined.Replace('/', Path.DirectorySeparatorChar),
            PathUtil.Combine(first.Replace('/', Path.DirectorySeparatorChar), second.Replace('/', Path.DirectorySeparatorChar)));

    [Theory]
    [InlineData("cd", 0, -1, 2)]
    [InlineData("cd", 3, -1, 4)]
    [InlineData("cd", 0, 3, -1)]   // only half of it lies in the window
    [InlineData("", 5, 0, 0)]
    public void A_word_is_found_only_within_its_window(string word, int start, int count, int position) =>
        Assert.Equal(position, new StringBuilder("abcdcd").IndexOf(word, start, count));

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
        Assert.Throws<ArgumentException>(() => FormattingUtility.Format(default, default, new StringBuilder()));
    }
}
