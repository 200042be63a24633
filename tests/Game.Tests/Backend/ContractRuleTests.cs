using ZarederIdeve.Contracts.Entities.Players;
using ZarederIdeve.Contracts.Entities.Shop;
using ZarederIdeve.Contracts.Errors;

namespace Game.Tests.Backend;

public sealed class ContractRuleTests
{
    [Theory]
    [InlineData(2000, "<PlayerWithIdNotFound> Player with id \"p1\" not found.", "p1")]
    [InlineData(2004, "No players found.")]
    [InlineData(999, "<UnknownGameExceptionCode> Unknown error", "p1")]
    [InlineData(2003, "<PlayerDeviceWithIdNotFound> Device with id \"{0}\" not found for player with id \"{1}\".", "too few")]
    public void An_error_has_the_text_of_its_code(int code, string text, params object[] arguments) =>
        Assert.Equal(text, new GameException(code, arguments).Message);

    [Theory]
    [InlineData("1.8", "000001.000008.000000.000000.000000")]
    [InlineData("123456.0.0.0.1", "123456.000000.000000.000000.000001")]
    [InlineData("", null)]
    [InlineData("1.", null)]
    [InlineData("1..2", null)]
    [InlineData("1.a", null)]
    [InlineData("1234567.0", null)]
    [InlineData("1.2.3.4.5.6", null)]
    public void Only_a_valid_version_has_a_sort_key(string version, string? key) => Assert.Equal(key, AppVersions.SortKey(version));

    [Theory]
    [InlineData("1.10", "1.9", 1)]
    [InlineData("2", "2.0.0", 0)]
    [InlineData("1.2", "1.3", -1)]
    public void Versions_compare_by_their_numbers(string left, string right, int order) =>
        Assert.Equal(order, AppVersions.Compare(left, right));

    [Theory]
    [InlineData("organic", "iap_x", null, "organic")]
    [InlineData("Organic", "iap_IAA", null, "iaa")]
    [InlineData(null, "Hybrid_2", null, "blended")]
    [InlineData(null, "ASA_brand", null, "asa")]
    [InlineData(null, "casa_promo", " ", "other")]
    [InlineData(null, "iap_x", "adjoe", "iap")]
    [InlineData(null, "restricted", "iap", "other")]
    [InlineData(null, null, "Apple Search Ads", "asa")]
    public void The_campaign_decides_the_segment_before_the_media_source(
        string? status, string? campaign, string? source, string segment) =>
        Assert.Equal(segment, CampaignSegments.Classify(status, campaign, source));

    [Fact]
    public void Custom_data_of_another_type_gives_the_fallback_but_a_whole_number_is_a_fraction_too()
    {
        var custom = new Dictionary<string, ShopValue?>
        {
            ["i"] = new() { Type = "int", I = 3 },
            ["f"] = new() { Type = "float" },
            ["n"] = null
        };
        Assert.Equal(
            (3.0, 9L, true, true),
            (custom.GetFloatOr("i", 9), custom.GetIntOr("f", 9), custom.GetBoolOr("n", true), custom.Has("n")));
    }
}
