using Core.AssetPacks;
using Engine.Content;
using Engine.Device;
using Foundation.Promises;

namespace Game.Tests.AssetPacks;

public sealed class AssetPackTests : GameTest
{
    const string Ours = "https://ours.test", Spare = "https://spare.test";

    public AssetPackTests() => (Service.BaseUrl, Service.FallbackBaseUrl) = (Ours, Spare);

    static CDNAssetService Service => CDNAssetService.Instance;

    [Theory]
    [InlineData(" https://other.test/packs// ", "https://other.test/packs")]
    [InlineData("https://other.test?key=1", Ours)]
    [InlineData("https://me@other.test", Ours)]
    [InlineData("file:///etc", Ours)]
    public void Only_a_plain_web_address_replaces_our_host(string remote, string host)
    {
        Config.Set("asset_cdn_base_url", remote);
        Assert.Equal(host + "/dorvo-brumo/v1/a", AddressablePathHelper.RedirectToFallback("HTTP://old.test/x/dorvo-brumo/v1/a"));
        Assert.Equal("ui/Popup", AddressablePathHelper.RedirectToFallback("ui/Popup"));
    }

    [Theory]
    [InlineData("--+--", Spare, Ours)]
    [InlineData("---+", Spare, Spare)]
    [InlineData("-----", "", Ours)]
    public void Three_failures_in_a_row_change_the_host_for_good(string outcomes, string spare, string host)
    {
        Platform.Network = new Online();
        Service.FallbackBaseUrl = spare;
        foreach (char outcome in outcomes)
        {
            if (outcome == '+') AddressablePathHelper.ReportRemoteDownloadResult(true);
            else CacheFirstAssetBundleProvider.HostFailed!();
        }

        Assert.Equal((host, host == Spare), (AddressablePathHelper.EffectiveBaseUrl, TakeProblems().Any()));
    }

    [Fact]
    public void What_ships_is_there_at_once_and_what_is_lost_gives_none()
    {
        Assert.True(Service.InstantiateAssetBlocking(new TemplateReference("ui/Card")) != null);
        Assert.True(Service.InstantiateAssetBlocking(new TemplateReference("ui/Lost")) == null);
    }

    [Fact]
    public void A_label_that_cannot_be_listed_is_not_ready()
    {
        Catalogue.AddressTransform = static _ => throw new IOException();
        Assert.False(Service.AreLabelDependenciesDownloadedBlocking("pack"));
    }

    [Fact]
    public void A_download_that_keeps_arriving_damaged_ends_with_the_fallback()
    {
        Platform.Network = new Online();
        Catalogue.AddressTransform = static key => key == "ui/Card" ? throw new InvalidDataException() : key;
        SceneObject? made = null;
        Make().Forget();
        RunFrames(4 * 60);
        Assert.Equal(("Bubble", LoadingPriority.Normal), (made!.Name, Catalogue.Priority));

        async Promise Make() => made = await Service.DownloadAndInstantiateAssetAsync(
            new TemplateReference("ui/Card"), true, new TemplateReference("ui/Bubble"), LoadingPriority.Low);
    }

    sealed class Online : INetwork
    {
        public Reachability Reachability => Reachability.Local;
    }
}
