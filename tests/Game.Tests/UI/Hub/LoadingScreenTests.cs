using Core.UI;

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

    [Fact]
    public void It_is_visible_until_the_last_of_two_shows_has_ended()
    {
        Show();
        RunSeconds(0.8);
        Show();
        RunSeconds(0.8);
        Assert.Equal((true, 1), (LoadingScreen.IsVisible, m_ends));
        RunSeconds(0.8);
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

    void Show(Action? work = null) => LoadingScreen.Instance!.Show(work, () => m_ends++);
}
