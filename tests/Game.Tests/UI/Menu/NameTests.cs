using Core.UI;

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
}
