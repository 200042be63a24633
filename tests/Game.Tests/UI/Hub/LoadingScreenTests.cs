using Core.UI;
using Engine.Content;

namespace Game.Tests.UI;

public sealed class LoadingScreenTests : HubTest
{
    int m_ends;

    [Fact]
    public void Work_that_throws_still_ends_the_show()
    {
        Show(static () => throw new InvalidOperationException("broken"));
        RunSeconds(1.5);

        Assert.Equal((false, 1, 0), (LoadingScreen.IsVisible, m_ends, LoadingScreen.Instance!.Owner.ChildCount));
        Assert.Single(TakeProblems());
    }

    /// <summary>The work may be the next level, or another account's save.</summary>
    [Fact]
    public void Work_is_done_also_behind_a_picture_that_cant_be_read()
    {
        Catalogue.AddressTransform = static _ => "features/loading/Nothing";
        bool isDone = false;
        Show(() => isDone = true);
        RunSeconds(1.5);

        Assert.Equal((true, false, 1), (isDone, LoadingScreen.IsVisible, m_ends));
        Assert.Single(TakeProblems());
    }

    [Fact]
    public void It_is_visible_until_the_last_of_two_shows_has_ended()
    {
        Show();
        RunSeconds(0.45);
        Show();
        RunSeconds(0.45);
        Assert.Equal((true, 1), (LoadingScreen.IsVisible, m_ends));
        RunSeconds(0.45);
        Assert.Equal((false, 2), (LoadingScreen.IsVisible, m_ends));
    }

    [Fact]
    public void A_forgotten_hold_delays_one_show_only()
    {
        Show(static () => LoadingScreen.Hold());
        RunSeconds(4.5);
        Assert.True(LoadingScreen.IsVisible);
        RunSeconds(1);
        Assert.Contains("never released", Assert.Single(TakeProblems()));

        Show();
        RunSeconds(1.5);
        Assert.Equal(2, m_ends);
    }

    [Theory]
    [InlineData(0, false, 1)]
    [InlineData(2, false, 0)]
    [InlineData(99, false, 0)]      // stored by a version with more pictures
    [InlineData(1, true, 1)]
    public void The_pictures_take_turns(int stored, bool useSplashArt, int next)
    {
        LoadingScreen.NextIndex = stored;
        LoadingScreen.Instance!.Show(null, null, useSplashArt);
        RunSeconds(1.5);
        Assert.Equal(next, LoadingScreen.NextIndex);
    }

    [Theory]
    [InlineData(true, "Loading")]
    [InlineData(false, "SplashArt")]
    public void The_fallback_stands_in_until_a_picture_has_been_downloaded(bool arrives, string later)
    {
        var download = new Download();
        Catalogue.Source = download;
        Catalogue.AddPack(new AssetPack { Label = "surf", Url = "http://127.0.0.1/surf", RemoteKeys = ["features/loading/Surf"] });
        LoadingScreen.Instance!.RefreshAvailability();
        Assert.Equal(("SplashArt", "Loading"), (PictureOf(0), PictureOf(1)));

        (download.IsDone, download.Error) = (true, arrives ? null : new IOException("no network"));
        RunFrames(3);
        Assert.Equal(later, PictureOf(0));
    }

    string PictureOf(int index)
    {
        LoadingScreen.Instance!.DebugShow(index);
        string name = LoadingScreen.Instance.Owner.Children[0].Name;
        RunSeconds(1.5);
        return name;
    }

    void Show(Action? work = null) => LoadingScreen.Instance!.Show(work, () => m_ends++);

    sealed class Download : IPackSource, IPackRequest
    {
        public bool IsDone { get; set; }

        public Exception? Error { get; set; }

        public float Progress => 0;

        public bool IsDownloaded(AssetPack pack) => IsDone && Error == null;

        public IPackRequest Open(AssetPack pack) => this;

        public void WaitForCompletion() => Assert.True(IsDone, "A show waits for a download.");
    }
}
