using Core.Events;
using Core.UI;

namespace Game.Tests.UI;

public sealed class WidgetTests : HubTest
{
    [Fact]
    public void A_bar_comes_back_when_all_who_hid_it_have_released_it()
    {
        var bar = Hub.MainUI.GetAllBelow<AnimatedUIVisibility>()[0];
        Service.EventManager.SendEvent(new UIAnimateOutRequestEvent { SourceId = "a" });
        bar.AnimateOut("b");
        RunSeconds(1);
        Service.EventManager.SendEvent(new UIAnimateInRequestEvent { SourceId = "a" });
        RunSeconds(1);
        Assert.Equal(UIVisibilityState.Out, bar.State);

        bar.AnimateIn("b", duration: 2);
        RunSeconds(1.5);
        Assert.True(AnimatedUIVisibility.AnyAnimatingIn());
        RunSeconds(1);
        Assert.Equal(UIVisibilityState.In, bar.State);

        bar.AnimateOut("gone", instant: true);
        Hub.ShowMainMenu(false);
        Assert.Equal(UIVisibilityState.In, bar.State);
    }
}
