/*
 * Tests variables, the service that makes them known by name, and the components that tie them to
 * events and widgets. The constructor writes three variables and their service as content files
 * and loads them. Most tests then open a small XML template with Open, change either the variable
 * or the widget, and check that the other side follows.
 */
using Engine.Content;
using Engine.Device;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Toolbox.Tests;

/// <summary>Variables and their bindings, as content files write them.</summary>
public sealed class BindingTests : StorageTest
{
    /// <summary>
    /// xUnit makes a new instance for each test, so this runs before each of them. The content
    /// folder and the files must be in place before the service is loaded, and OnCreate must run
    /// before Variable.Get can be used.
    /// </summary>
    public BindingTests()
    {
        App.ContentFolder = Folder;
        Write("variables/Int_Coin", """<IntVariable isPersistent="true" defaultValue="3" max="10"/>""");
        Write("variables/Bool_Sounds", """<BoolVariable defaultValue="true"/>""");
        Write("variables/Language", """<StringVariable defaultValue="EN"/>""");
        Write("services/Variables", """
            <VariableService variables="variables/Int_Coin, variables/Bool_Sounds, variables/Language"/>
            """);
        Assets.Load<VariableService>("services/Variables").OnCreate();
    }

    [Fact]
    public void An_engine_object_can_be_pointed_to_but_not_stored()
    {
        var target = new ObjectVariable { Name = "target" };
        var service = DataAsset.Create<VariableService>();
        service.Variables.Add(target);
        service.OnCreate();
        // The variable points to itself only because it is an engine object at hand.
        target.Value = target;
        Assert.Same(target, target.Value);
        Assert.False(Config.Exists("target"));
    }

    [Fact]
    public void An_observer_hands_on_the_value_and_its_changes()
    {
        var coins = Open("""<Object><IntObserver variable="variables/Int_Coin" offset="1"/></Object>""").Get<IntObserver>()!;
        var heard = new List<float>();
        coins.OnModifiedF.Add(heard.Add);

        Variable.Get<IntVariable>("Int_Coin").Value = 5;
        // The variable changes to 6 while the observer is off, and the 7 that follows from the
        // offset must still be heard exactly once.
        coins.Enabled = false;
        Variable.Get<IntVariable>("Int_Coin").Value = 6;
        coins.Enabled = true;

        Assert.Equal([6, 7], heard);
    }

    [Fact]
    public void An_observer_of_a_switch_calls_one_of_two_events()
    {
        var sounds =
            Open("""<Object><BoolObserver variable="variables/Bool_Sounds" negate="true"/></Object>""").Get<BoolObserver>()!;
        var heard = new List<string>();
        sounds.OnTrue.Add(_ => heard.Add("muted"));
        sounds.OnFalse.Add(_ => heard.Add("loud"));

        // The variable starts as true. The first toggle makes it false, which negate turns into
        // OnTrue; the second does the reverse. Each change may call only one of the events.
        Variable.Get<BoolVariable>("Bool_Sounds").Toggle();
        Variable.Get<BoolVariable>("Bool_Sounds").Toggle();

        Assert.Equal(["muted", "loud"], heard);
    }

    [Fact]
    public void A_toggle_and_its_variable_follow_each_other()
    {
        var toggle = Open("""
            <Object><Toggle/><ToggleStringBinding toggle="." variable="variables/Language" onValue="en" offValue="de"/></Object>
            """).Get<Toggle>()!;
        var language = Variable.Get<StringVariable>("Language");

        // The variable holds "EN" and the binding says "en", so the comparison must ignore case.
        Assert.True(toggle.IsOn);
        toggle.IsOn = false;
        Assert.Equal("de", language.Value);
        language.Value = "en";
        Assert.True(toggle.IsOn);
    }

    [Fact]
    public void A_slider_shows_and_changes_its_variable_and_never_by_itself()
    {
        var root = Open("""
            <Object>
              <Slider max="1" value="1"/><SliderBinding slider="." variable="variables/Int_Coin"/>
              <Object name="m_valueLabel"><Rect/><Text/></Object>
            </Object>
            """);
        var slider = root.Get<Slider>()!;
        var label = root.GetBelow<Text>()!;
        var coins = Variable.Get<IntVariable>("Int_Coin");

        // The slider comes with a maximum of 1, too small for the 3. The binding has to take over
        // the variable's limit of 10 first, and must not write the slider's own 1 into the
        // variable.
        Assert.Equal((3, 3, "3"), (coins.Value, slider.Value, label.Value));
        slider.Value = 7;
        Assert.Equal((7, "7"), (coins.Value, label.Value));
        root.Get<SliderBinding>()!.SetVariable(Variable.Get<BoolVariable>("Bool_Sounds"));
        // The slider drops from 7 to 1 as it moves to the other variable, and the old one must not
        // follow it.
        Assert.Equal((7, 1, "True"), (coins.Value, slider.Value, label.Value));
    }

    [Fact]
    public void A_button_can_copy_a_value()
    {
        Open("""<Object><VariableToClipboard variable="variables/Int_Coin"/></Object>""").Get<VariableToClipboard>()!.Copy();
        Assert.Equal("3", Clipboard.Current.Text);
    }

    /// <summary>
    /// Tests work on a clone, not on the loaded asset itself. No test calls this twice, so they can
    /// share one path.
    /// </summary>
    SceneObject Open(string template)
    {
        Write("Template", template);
        return Assets.Load<SceneObject>("Template").Clone();
    }

    /// <summary>
    /// The path has no extension and may name folders, which are created as needed; an existing
    /// file is overwritten.
    /// </summary>
    void Write(string path, string text)
    {
        string file = PathOf(path + ".xml");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }
}
