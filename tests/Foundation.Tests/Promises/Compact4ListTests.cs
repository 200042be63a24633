/*
 * Applies one insertion or removal to a Compact4List of two to six characters and compares the
 * joined items with the expected string.
 */
namespace Foundation.Tests.Promises;

public sealed class Compact4ListTests
{
    [Theory]
    [InlineData("ab", "removeAtSwapBack 0", "b")]
    [InlineData("abcd", "removeAtSwapBack 1", "adc")]
    [InlineData("abcde", "removeAtSwapBack 4", "abcd")]
    [InlineData("abcde", "removeAt 0", "bcde")]
    [InlineData("abcdef", "removeAt 3", "abcef")]
    [InlineData("abcd", "insert 0", "xabcd")]
    [InlineData("abcdef", "insert 6", "abcdefx")]
    [InlineData("abcde", "remove 0", "ebcd")]
    public void Items_move_between_the_inner_places_and_the_spill(string items, string change, string expected)
    {
        var list = new Compact4List<char>();
        foreach (var item in items) list.Add(item);
        // The last character is the index, so a case can give one digit: "insert 6" yields '6' -
        // '0' = 6.
        var index = change[^1] - '0';
        // The longest name is tested first, because "removeAtSwapBack 1" also starts with
        // "removeAt" and "remove".
        if (change.StartsWith("removeAtSwapBack")) list.RemoveAtSwapBack(index);
        else if (change.StartsWith("removeAt")) list.RemoveAt(index);
        else if (change.StartsWith("remove")) list.Remove(items[index]);
        else list.Insert(index, 'x');
        Assert.Equal(expected, string.Concat(list));
        Assert.Equal(expected.Length - 1, list.IndexOf(expected[^1]));
        Assert.Throws<ArgumentOutOfRangeException>(() => list[expected.Length]);
    }
}
