using Core.UI;
using Talven.Backend.Common;

namespace Game.Tests.UI;

public sealed class NameTests : GameTest
{
    [Theory]
    [InlineData("a b c", "")]
    [InlineData("Sixteen Letters 12", "")]
    [InlineData("Cassandra Titus", "")]           // short words are not on the list
    [InlineData("Ufuk saltwater", "")]            // nor those that hide in ordinary words
    [InlineData("therapist nazim", "")]
    [InlineData("Mr5hithead", "not allowed")]
    [InlineData("", "enter a name")]
    [InlineData("a _ ", "at least 3")]            // the length comes first
    [InlineData("Seventeen Letters1", "at most 16")]
    [InlineData("Zoë", "only A to Z")]
    [InlineData("Mrbullshit99", "not allowed")]
    public void A_name_is_refused_for_the_first_rule_that_it_breaks(string name, string reason)
    {
        var rules = new ValidationSettings(3, 16, IgnoreSpace: true, CanContainSpecialCharacters: false);
        var result = NameValidator.Validate(name, rules);
        Assert.Equal(reason == "", result.IsValid);
        Assert.Contains(reason, result.Message);
    }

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
        Assert.True(ProfanityService.Instance.IsProfaneSentence("What a Bastard", out _));
    }
}
