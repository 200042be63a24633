using System.Text;

namespace Foundation.Tests.Utility;

public sealed class TextTests
{
    [Theory]
    [InlineData("cd", 0, -1, 2)]
    [InlineData("cd", 3, -1, 4)]
    [InlineData("cd", 0, 3, -1)]   // only half of it lies in the window
    [InlineData("", 5, 0, 0)]
    public void A_word_is_found_only_within_its_window(string word, int start, int count, int position) =>
        Assert.Equal(position, new StringBuilder("abcdcd").IndexOf(word, start, count));
}
