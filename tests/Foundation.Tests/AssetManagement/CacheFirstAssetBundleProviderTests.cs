using Engine.Content;
using Engine.Loop;

namespace Foundation.Tests.AssetManagement;

public sealed class CacheFirstAssetBundleProviderTests : RuntimeTest
{
    readonly BundleServer m_server;
    readonly CacheFirstAssetBundleProvider m_provider = new();

    public CacheFirstAssetBundleProviderTests()
    {
        App.ContentFolder = PathOf("content");
        Directory.CreateDirectory(App.ContentFolder);
        m_server = new BundleServer(Folder, "pirates/song.txt", "yo ho");
    }

    [Fact]
    public void A_bundle_is_downloaded_once_and_then_comes_from_the_cache()
    {
        var first = Request();
        var second = Request();
        RunUntil(() => first.IsDone && second.IsDone, frameSeconds: 0);
        Assert.Equal(["pirates/song"], first.Result!.Keys);
        Assert.Equal("yo ho", ContentFiles.ReadText("pirates/song.txt"));
        m_provider.Release(first.Result);
        m_provider.Release(second.Result!);
        Assert.False(ContentFiles.Exists("pirates/song.txt"));

        Assert.True(Request().IsDone);
        Assert.Equal(1, m_server.Requests);
    }

    [Fact]
    public void A_request_outlasts_a_server_that_is_down()
    {
        m_server.Failures = 3;
        var request = Request();
        RunUntil(() => request.IsDone);
        Assert.NotNull(request.Result);
        Assert.Equal(4, m_server.Requests);
        Assert.Contains(TakeProblems(), line => line.Contains("503"));
    }

    [Fact]
    public void Each_try_goes_to_the_host_that_is_named_by_then()
    {
        int failures = 0;
        CacheFirstAssetBundleProvider.HostFailed = () => failures++;
        Catalogue.AddressTransform = address => failures < 3 ? "http://127.0.0.1:9/nobody" : address;
        var request = Request();
        RunUntil(() => request.IsDone);
        Assert.NotNull(request.Result);
        Assert.Equal((3, 1), (failures, m_server.Requests));
        TakeProblems();
    }

    [Fact]
    public void Whoever_waits_on_the_spot_has_the_bundle_when_the_call_returns()
    {
        var request = Request();
        Assert.NotNull(request.WaitForCompletion());
        RunFrames(10);
        Assert.Equal(1, m_server.Requests);
        Assert.Contains("Delegating to default provider for a blocking download", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void Bytes_that_are_not_the_wanted_ones_never_reach_the_cache()
    {
        string wanted = new('a', 32);
        var request = Request(wanted);
        Assert.Null(request.WaitForCompletion());
        Assert.Contains("don't have the hash", request.Error!.Message);
        Assert.Single(TakeProblems());
        Assert.False(BundleCache.IsVersionCached("pirates", UInt128.Parse(wanted, System.Globalization.NumberStyles.HexNumber)));
    }

    [Fact]
    public void The_catalogue_downloads_a_remote_pack_and_any_version_of_it_counts_as_cached()
    {
        var song = new TemplateReference("pirates/song");
        Catalogue.Source = new BundlePackSource();
        List(m_server.Hash);
        Assert.Equal((false, 700), State());

        var (first, second) = (Catalogue.Download(song.Key), Catalogue.Download("features/pirates"));
        RunUntil(() => first.IsDone && second.IsDone, frameSeconds: 0);
        Assert.Equal((AssetStatus.Succeeded, 1), (second.Status, m_server.Requests));
        Assert.Equal("yo ho", ContentFiles.ReadText("pirates/song.txt"));
        Assert.Equal((true, 0), State());

        Assert.True(BundleCache.TryClear());
        var again = Catalogue.Download(song.Key);
        RunUntil(() => again.IsDone, frameSeconds: 0);
        Assert.Equal((AssetStatus.Succeeded, 2), (again.Status, m_server.Requests));

        List(new string('b', 32));
        Assert.Equal((true, 700), State());

        void List(string hash) => Catalogue.AddPack(new AssetPack
        {
            Label = "features/pirates",
            Url = m_server.Url,
            Hash = hash,
            DownloadSize = 700,
            RemoteKeys = [song.Key],
        });

        (bool, long) State()
        {
            var hashes = new List<UInt128>();
            BundleCache.GetCachedVersions(BundlePackSource.BundleNameOf(Catalogue.RemotePackOf(song.Key)!), hashes);
            return (hashes.Count > 0, Catalogue.GetDownloadSize(song.Key).WaitForResult());
        }
    }

    public override void Dispose()
    {
        m_server.Dispose();
        ContentFiles.Reset();
        base.Dispose();
    }

    ProvideHandle Request(string? hash = null)
    {
        var options = new AssetBundleRequestOptions { BundleName = "pirates", Hash = hash ?? m_server.Hash };
        var handle = new ProvideHandle(new BundleLocation(m_server.Url, options));
        m_provider.Provide(handle);
        return handle;
    }
}
