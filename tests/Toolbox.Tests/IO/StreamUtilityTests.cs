/*
 * Copies text with buffer sizes from 1 to 29, so that patterns get cut at many places, and expects
 * the same result each time.
 */
using System.Text;

namespace Toolbox.Tests.IO;

public sealed class StreamUtilityTests
{
    /// <summary>
    /// "catalogue" comes before its prefix "cat", so it becomes "list", not "dogalogue". A final
    /// "ca" begins a pattern without completing it and must still be written.
    /// </summary>
    [Theory]
    [InlineData("the cat sat on a catalogue", "the dog sat on a list")]
    [InlineData("cacat catalog", "cadog dogalog")]
    [InlineData("ca", "ca")]
    [InlineData("", "")]
    public async Task Patterns_are_replaced_wherever_the_buffer_cuts_them(string text, string expected)
    {
        (ReadOnlyMemory<byte>, ReadOnlyMemory<byte>)[] replacements =
            [("catalogue"u8.ToArray(), "list"u8.ToArray()), ("cat"u8.ToArray(), "dog"u8.ToArray())];
        for (int bufferSize = 1; bufferSize < 30; bufferSize++)
        {
            var result = new MemoryStream();
            await StreamUtility.CopyWithReplacementAsync(
                new MemoryStream(Encoding.ASCII.GetBytes(text)), result, replacements, bufferSize);
            Assert.Equal(expected, Encoding.ASCII.GetString(result.ToArray()));
        }
    }
}
