using Engine.Device;

namespace Toolbox.Tests;

public sealed class IPAnalysisDataTests : StorageTest
{
    [Fact]
    public void What_was_found_out_is_known_at_the_next_start_and_never_hides_more()
    {
        var found = IPAnalysisData.Empty;
        (found.countryCode, found.region, found.city) = ("NL", "NH", "");
        found.SaveToCache();
        Config.Set("ip_city", "Haarlem");

        var data = new IPAnalysisData();
        Assert.False(data.IsValid);
        Assert.True(data.TryLoadFromCache());
        data.WriteToConfig();
        Assert.Equal(("NL", "Haarlem", true),
            (Config.Get("ip_country", ""), Config.Get("ip_city", ""), Config.Get("ip_data_valid", false)));

        Preferences.SetText("ip_analysis_data_json", "{");
        Assert.False(new IPAnalysisData().TryLoadFromCache());
        Assert.StartsWith("Failed to load ip analysis data from cache", Assert.Single(TakeProblems()));
    }
}
