using System.Numerics;
using Engine.Content;
using Engine.Objects;
using Engine.Tests.Content;
using Engine.UI.Layout;
using Engine.UI.Widgets;

namespace Engine.Tests.UI.Widgets;

public sealed class AuthoredWidgetTests : ContentTest
{
    [Fact]
    public void A_cloned_row_has_a_button_and_a_switch_of_its_own()
    {
        Write("ui/Row.xml", """
            <Object>
              <Rect size="400 100"/>
              <HorizontalLayout padding="10 20 10 20" spacing="5" alignment="MiddleCenter" expandWidth="true"/>
              <Shelf/>
              <Object name="buy"><Rect size="80 40"/><Button clicked="Take(3)"/></Object>
              <Object name="favourite"><Rect/><Toggle isOn="true" changed="Mark"/></Object>
            </Object>
            """);
        var row = Assets.Load<SceneObject>("ui/Row");
        var (first, second) = (row.Clone(), row.Clone());
        second.GetBelow<Button>()!.Click();
        second.GetBelow<Toggle>()!.IsOn = false;

        Assert.Equal(("", "took 3, marked False"), (first.Get<Shelf>()!.Calls, second.Get<Shelf>()!.Calls));
        var layout = first.Get<LayoutGroup>()!;
        Assert.Equal((new Vector4(10, 20, 10, 20), Alignment.MiddleCenter), (layout.Padding, layout.Alignment));
    }

    [Fact]
    public void A_list_finds_its_parts_by_their_names()
    {
        Open("""
            <Object name="list">
              <Rect size="300 400"/>
              <ScrollView verticalBar="bar"/>
              <Object name="viewport"><Rect stretch="true"/><Object name="content"><Rect size="300 900"/></Object></Object>
              <Object name="bar"><Rect/><Scrollbar/><Object name="handle"><Rect/></Object></Object>
            </Object>
            """);
        var list = The<ScrollView>();
        var bar = list.VerticalBar!;
        Assert.Equal(
            ["content", "viewport", "handle"], new[] { list.Content, list.Viewport, bar.Handle }.Select(r => r.Owner.Name));
        Assert.Equal(4f / 9, bar.Size, 0.001f);
    }

    sealed class Shelf : Component
    {
        public string Calls { get; private set; } = "";

        [Callable] void Take(int count) => Calls += $"took {count}, ";

        [Callable] void Mark(bool isOn) => Calls += $"marked {isOn}";
    }
}
