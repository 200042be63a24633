using System.Numerics;
using Engine.Content;
using Engine.Objects;

namespace Engine.Tests.Content;

public sealed class TemplateTests : ContentTest
{
    const string Popup = """
        <Object layer="Default">
          <Popup/>
          <Object name="Frame">
            <Object name="m_title"><SampleLabel text="@title" size="30"/></Object>
            <Object name="Close" active="false"><SampleLabel text="x"/></Object>
          </Object>
        </Object>
        """;

    [Fact]
    public void Open_references_bind_to_what_has_their_name_below()
    {
        Write("ui/Popup.xml", Popup);
        var popup = Assets.Load<SceneObject>("ui/Popup").Clone().Get<SamplePopup>()!;
        var (title, close, other) = popup.Parts;
        Assert.Equal(("Popup", "@title"), (popup.Owner.Name, title.Text));
        Assert.Same(popup.Owner.FindBelow("Close"), close);
        Assert.Null(other);
        Assert.False(close!.ActiveSelf);
    }

    [Fact]
    public void A_used_template_can_be_changed_and_added_to_without_touching_the_original()
    {
        Write("ui/Popup.xml", Popup);
        Open("""
            <Use template="ui/Popup" name="Shop" text="@shop" position="1 2 3">
              <SampleLabel text="new"/>
              <Part name="Frame/Close" active="true"><SampleLabel size="9"/></Part>
              <Object name="other"><SampleLabel/></Object>
            </Use>
            <Use template="ui/Popup" Frame.Close.size="7"/>
            """);
        var (shop, plain) = (Scenes.Active.Roots[0], Scenes.Active.Roots[1]);
        var (title, close, other) = shop.Get<SamplePopup>()!.Parts;
        Assert.Equal(("@shop", 30f), (title.Text, title.Size)); // the first component of the template that has such a field
        Assert.Equal("new", shop.Get<SampleLabel>()!.Text);
        Assert.Equal((true, 9f, "x"), (close!.IsActive, close.Get<SampleLabel>()!.Size, close.Get<SampleLabel>()!.Text));
        Assert.Equal("other", other!.Owner.Name);
        Assert.Equal(new Vector3(1, 2, 3), shop.Position);

        Assert.Equal(("Popup", 3), (plain.Name, plain.GetAllBelow<Component>(true).Count));
        var plainClose = plain.Get<SamplePopup>()!.Parts.Close!;
        Assert.Equal((false, 7f), (plainClose.IsActive, plainClose.Get<SampleLabel>()!.Size));
    }

    [Fact]
    public void Fields_name_objects_templates_and_components_and_events_call_them()
    {
        Write("toys/Can.xml", "<Object><SampleLabel text=\"can\"/></Object>");
        Open("""
            <Object name="Menu">
              <Popup title="Bar/Title"/>
              <Object name="Title"><SampleLabel text="wrong"/></Object>
              <Object name="Bar">
                <Object name="Title">
                  <SampleLabel text="right" template="toys/Can" pressed="Show; Menu.Pay(3); Paint(#FFB61E); Title.SetActive(false)" counted="Pay"/>
                </Object>
              </Object>
            </Object>
            """);
        var popup = The<SamplePopup>();
        var title = popup.Parts.Title;
        Assert.Equal("right", title.Text);
        Assert.Same(Assets.Load<SceneObject>("toys/Can"), title.Template);

        title.Pressed.Invoke();
        title.Counted.Invoke(7);
        Assert.Equal("show pay 3 #FFB61E pay 7 ", popup.Calls);
        Assert.False(popup.Owner.Find("Title")!.IsActive);
    }

    [Fact]
    public void Data_assets_are_one_object_each_even_where_they_refer_to_each_other()
    {
        Write("levels/One.xml", "<SampleAsset level=\"1\" next=\"levels/Two\" toy=\"toys/Can\"/>");
        Write("levels/Two.xml", "<SpecialAsset level=\"2\" next=\"levels/One\" later=\"levels/One\"/>");
        Write("toys/Can.xml", "<Object/>");
        var one = Assets.Load<SampleAsset>("levels/One");
        var two = Assets.Load<SpecialAsset>("levels/Two");
        Assert.Same(two, one.Next);
        Assert.Same(one, two.Next);
        Assert.Equal(("One", 1, 1), (one.Name, one.LoadedCalls, two.LoadedCalls));
        Assert.Equal("Can", one.Toy!.Name);
        Assert.Null(Assets.Find<SampleAsset>("levels/Three"));
        Assert.Equal("levels/One", two.Later!.Key);
    }
}
