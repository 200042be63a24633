using Engine.Maths;

namespace Engine.Tests.Maths;

public sealed class ColorTests
{
    [Theory]
    [InlineData("#FFB61E", 0xFF1EB6FF, "#FFB61E")]
    [InlineData("ffb61e80", 0x801EB6FF, "#FFB61E80")]
    [InlineData("#0f3", 0xFF33FF00, "#00FF33")]
    public void Hex_bytes_and_floats_are_one_colour(string hex, uint rgba, string written)
    {
        var color = Color.Parse(hex);
        Assert.Equal(rgba, color.ToRgba32());
        Assert.Equal(color, Color.FromRgba32(rgba));
        Assert.Equal(written, color.ToString());
    }

    [Theory]
    [InlineData("")]
    [InlineData("#12345")]
    [InlineData("blue")]
    public void Anything_else_is_no_colour(string text) => Assert.False(Color.TryParse(text, out _));
}
