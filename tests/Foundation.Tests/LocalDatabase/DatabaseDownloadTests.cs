using Engine.Loop;
using Foundation.Tests.AssetManagement;

namespace Foundation.Tests;

public class DatabaseDownloadTests : RuntimeTest
{
    [Fact]
    public void The_own_records_are_replaced_only_by_a_whole_download()
    {
        using var server = new BundleServer(Folder, "a.txt", "a") { Failures = 1 };
        var service = Start<LocalDatabaseService>();
        service.DownloadUrl = server.Url;
        string path = PathOf("db/v7/iap_records.db");
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, "own");

        Download();
        Assert.StartsWith("Failed to download database: ", Assert.Single(TakeProblems()));
        Assert.Equal(("own", false), (File.ReadAllText(path), App.QuitRequested));

        Download();
        Assert.Equal(File.ReadAllBytes(PathOf("bundle.zip")), File.ReadAllBytes(path));
        Assert.True(App.QuitRequested);

        void Download()
        {
            var download = service.DownloadDatabaseAndQuit().ToTask();
            RunUntil(() => download.IsCompleted);
        }
    }

    [Theory]
    [InlineData("")]
    [InlineData("http://records.invalid/iap_records.db")]
    public void Records_are_not_fetched_where_they_could_be_read_or_changed_on_their_way(string url)
    {
        var service = Start<LocalDatabaseService>();
        service.DownloadUrl = url;
        Assert.True(service.DownloadDatabaseAndQuit().ToTask().IsCompleted);
        Assert.Contains("https", Assert.Single(TakeProblems()));
    }
}
