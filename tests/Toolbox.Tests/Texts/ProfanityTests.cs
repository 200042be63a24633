using Talven.Backend.Common;

namespace Toolbox.Tests.Texts;

public sealed class ProfanityTests
{
    [Theory]
    [InlineData("a CRABBY day", "CRABBY", "CRABBY")]
    [InlineData("hermitcrab", null, null)]
    [InlineData("seaweeeds", "seaweeeds", "seaweeeds")]
    [InlineData("a.b", "a.b", "a.b")]
    [InlineData("axb gull", null, null)]
    [InlineData("big shark", null, "shark")]
    [InlineData(" ", null, null)]
    public void The_analyzer_reads_stars_and_is_stricter_with_names(string text, string? inSentence, string? inName)
    {
        var analyzer = new ProfanityAnalyzer("""{ "all": ["crab*", "*we+d*", "a.b", "!!!gull"], "identifiers": ["shark"] }""");
        Assert.Equal((inSentence != null, inSentence), (analyzer.IsProfaneSentence(text, out string? found), found));
        Assert.Equal((inName != null, inName), (analyzer.IsProfaneIdentifier(text, out found), found));
    }

    [Fact]
    public void An_empty_list_finds_nothing_and_the_shipped_one_can_be_read()
    {
        Assert.False(new ProfanityAnalyzer("{}").IsProfaneIdentifier("anything", out _));
        Assert.True(DataAsset.Create<ProfanityService>().IsProfaneSentence("What a Bastard", out _));
    }
}
