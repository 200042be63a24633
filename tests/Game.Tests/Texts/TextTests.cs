using Core.Texts;
using Engine.Languages;

namespace Game.Tests.Texts;

public sealed class TextTests : GameTest
{
    [Fact]
    public void Texts_are_in_the_language_of_the_player()
    {
        string written = "";
        Localization.SelectedLocaleChanged += _ => written = Loc.LevelHeader(12);
        Assert.Equal("Level 12", Loc.LevelHeader(12));
        Assert.Equal("Continue", Loc.GetOrRaw("common.continue"));
        Assert.Equal("As it stands", Loc.GetOrRaw("As it stands"));
        Localization.Select(Localization.FindLocale("tr")!);
        Assert.Equal(("Seviye 12", "Seviye 12"), (written, Loc.LevelHeader(12)));
        Assert.Equal("Seviye 7", Loc.GetRequired("common.level_header", ("n", 7L)));
        Assert.Null(Loc.GetRequired("nonsense"));
        Assert.Equal(["[Loc] Required UI localization 'nonsense' failed: translation not found."], TakeProblems());
    }

    [Theory]
    [InlineData(-5, "0m")]
    [InlineData(59, "59m")]
    [InlineData(60, "1h")]
    [InlineData(61, "1h 1m")]
    [InlineData(1440, "24h")]
    [InlineData(1441, "1d")]
    [InlineData(1500, "1d 1h")]
    public void Times_are_read_in_their_two_largest_parts(int minutes, string text) =>
        Assert.Equal(text, DurationFormat.AdRemoval(minutes));

    [Theory]
    [InlineData("'a", 0, 9, 10, 40, 2_000_000)]
    [InlineData("'e", 1, 3, 100, 1000, 1_100, 80, 21_000)]
    [InlineData("'ye", -7, 2, 20, 1020, 50)]
    [InlineData("'ya", 6, 1006)]
    public void Turkish_endings_follow_the_last_word(string suffix, params int[] numbers) =>
        Assert.All(numbers, number => Assert.Equal(suffix, TurkishNumberSuffix.Dative(number)));

    [Theory]
    [InlineData("5,10,15", new[] { 5, 10, 15 })]
    [InlineData("5, 10", null)]
    [InlineData("5,,10", null)]
    [InlineData("-5", null)]
    [InlineData("99999999999", null)]
    [InlineData("", null)]
    public void A_list_of_levels_is_plain_numbers_or_nothing(string raw, int[]? levels) =>
        Assert.Equal(levels, LevelList.Parse(raw));

    [Fact]
    public void Large_amounts_are_grouped() =>
        Assert.Equal(["1\u00A0234\u00A0567", "-1\u00A0000", "999"], ((long[])[1234567, -1000, 999]).Select(NumberFormat.Grouped));
}
