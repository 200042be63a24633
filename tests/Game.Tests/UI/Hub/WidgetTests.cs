using System.Numerics;
using Core.Events;
using Core.UI;
using Engine.UI;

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

    [Fact]
    public void Ordered_siblings_swap_around_the_others()
    {
        var parent = new SceneObject("Parent");
        SceneObject[] children = [new("a", parent), new("b", parent), new("c", parent), new("d", parent)];
        children[3].Add<UISiblingOrder>();
        children[0].Add<UISiblingOrder>().Order = 1;

        Assert.Equal("dbca", string.Concat(parent.Children.ToArray().Select(child => child.Name)));
    }

    [Theory]
    [InlineData(864, 1080, 0.8f)]
    [InlineData(1200, 1200, 1)]
    public void A_narrow_slot_scales_the_design_down(float slot, float width, float scale)
    {
        var parent = new SceneObject("Slot").Add<Rect>();
        var rect = new SceneObject("Design", parent.Owner).Add<Rect>();
        (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        rect.Owner.Add<DesignWidthFitter>();
        parent.Size = new Vector2(slot, 100);

        Assert.Equal((width, scale), (rect.Width, rect.Owner.LocalScale.X));
    }
}
