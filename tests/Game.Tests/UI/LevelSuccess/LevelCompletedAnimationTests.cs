using Core.Events;
using Core.UI;

namespace Game.Tests.UI;

public sealed class LevelCompletedAnimationTests : HubTest, IEventHandler<LevelSuccessEvent>
{
    int m_successes;

    public LevelCompletedAnimationTests()
    {
        Service.EventManager.AddListener(this);
        Hub.ShowSuccessLogo();
    }

    void IEventHandler<LevelSuccessEvent>.OnEventReceived(ref LevelSuccessEvent evt) => m_successes++;

    [Theory]
    [InlineData(0.5, 0)]
    [InlineData(0.65, 1)]
    public void A_tap_skips_the_cheer_once_the_logo_is_there_and_it_hands_over_once(double tapAfter, int successes)
    {
        RunSeconds(tapAfter);
        var cheer = Hub.LevelSuccessLogoUI.Get<LevelCompletedAnimationPopup>()!;
        cheer.Skip();
        cheer.Skip();
        RunSeconds(0.2);
        Assert.Equal(successes, m_successes);
        RunSeconds(4);
        Assert.Equal((1, true, false), (m_successes, Hub.LevelSuccessUI.IsShown, Hub.LevelSuccessLogoUI.IsShown));
    }

    [Fact]
    public void The_next_cheer_begins_without_the_stars_of_the_last()
    {
        var star = Hub.LevelSuccessLogoUI.Get<LevelCompletedAnimationPopup>()!.Owner.Find("m_logo/First")!;
        RunSeconds(1);
        Assert.True(star.ActiveSelf);
        RunSeconds(4);
        Hub.ShowSuccessLogo();
        RunSeconds(0.5); // the logo is there, its first star isn't
        Assert.False(star.ActiveSelf);
    }

    [Fact]
    public void A_cheer_that_is_hidden_from_outside_still_leads_to_the_result()
    {
        Hub.CloseAllPopups();
        RunSeconds(4);
        Assert.Equal((1, true), (m_successes, Hub.LevelSuccessUI.IsShown));
    }
}
