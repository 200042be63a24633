using System.Numerics;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Widgets;

namespace Engine.Tests.UI.Widgets;

public sealed class ControlTests : UiTest
{
    [Fact]
    public void A_button_is_clicked_only_while_it_and_its_groups_allow_it()
    {
        int clicks = 0;
        var panel = Box("panel", 0, 0, 500, 500);
        var group = panel.Add<CanvasGroup>();
        var button = Patch("button", 0, 0, 100, 100, panel).Add<Button>();
        button.Clicked.Add(() => clicks++);

        Tap(50, 50);
        button.Interactable = false;
        Tap(50, 50);
        button.Interactable = true;
        group.Interactable = false;
        Assert.False(button.IsInteractable);
        RunFrames(1);
        Assert.True(button.State.IsDisabled);
        Tap(50, 50);
        group.Interactable = true;
        Tap(50, 50);

        Assert.Equal(2, clicks);
    }

    [Theory]
    [InlineData(0.3, 0.1, 0.3, 0)]  // taps on and on
    [InlineData(1.0, 0.1, 1.1, 0)]
    [InlineData(0.3, 0.1, 0.7, 5)]  // has looked
    [InlineData(1.0, 0.1, 1.7, 5)]
    [InlineData(1.8, 0.1, 0.7, 5)]  // aimed each time
    [InlineData(1.0, 1.6, 0.7, 4)]  // had stopped, and taps once before it is up
    public void A_button_that_asks_for_rest_hears_nobody_who_taps_on(double rhythm, double stop, double pause, int heard)
    {
        int clicks = 0;
        var o = Patch("price", 0, 0, 100, 100);
        o.SetActive(false);
        var button = o.Add<Button>();
        button.WaitsForRest = true;
        button.Clicked.Add(() => clicks++);
        TapAndWait(rhythm);
        TapAndWait(stop);
        o.SetActive(true);
        RunFrames((int)(Math.Max(pause - stop, 0.2) * 60));
        for (int i = 0; i < 5; i++) TapAndWait(pause);
        Assert.Equal(heard, clicks);

        void TapAndWait(double seconds)
        {
            Tap(50, 50);
            RunFrames((int)(seconds * 60) - 2);
        }
    }

    [Fact]
    public void A_button_gives_way_wholly_even_to_a_short_tap_and_springs_back()
    {
        var o = Patch("button", 0, 0, 100, 100);
        var face = Box("face", 0, 0, 100, 100, o);
        o.Add<Button>();
        var motion = o.Add<PressMotion>();
        (motion.Face, motion.PressedScale, motion.Depth) = (Rect.Of(face), 0.9f, 8);

        Press(50, 50);
        Assert.True(face.LocalScale.X < 1);
        Release(50, 50);
        float smallest = 1, largest = 0;
        for (int i = 0; i < 30; i++)
        {
            RunFrames(1);
            (smallest, largest) = (MathF.Min(smallest, face.LocalScale.X), MathF.Max(largest, face.LocalScale.X));
        }

        Assert.Equal(0.9f, smallest, 0.001f);
        Assert.True(largest > 1.001f);
        Assert.Equal((Vector3.One, Vector3.Zero), (face.LocalScale, face.LocalPosition));
    }

    [Fact]
    public void A_button_that_is_pressed_keeps_its_place_in_a_window_that_changes()
    {
        var panel = Box("panel", 0, 0, 500, 500);
        var button = Patch("button", 0, 0, 100, 100, panel);
        var rect = button.Get<Rect>()!;
        var place = rect.AnchoredPosition;
        button.Add<Button>();
        button.Add<PressMotion>();

        Press(50, 50);
        panel.Get<Rect>()!.Height = 300;
        Release(50, 50);
        RunFrames(30);

        Assert.Equal(place, rect.AnchoredPosition);
    }

    [Fact]
    public void A_press_is_shown_only_while_the_finger_is_on_the_button()
    {
        var button = Patch("button", 0, 0, 100, 100).Add<Button>();
        Press(50, 50);
        Assert.True(button.State.IsPressed);
        MoveTo(500, 50);
        Assert.False(button.State.IsPressed);
        MoveTo(50, 50);
        Assert.True(button.State.IsPressed);
        button.Owner.SetActive(false);
        button.Owner.SetActive(true);
        RunFrames(1);
        Assert.False(button.State.IsPressed);
    }

    [Fact]
    public void A_tint_lies_on_top_of_whatever_colour_the_graphic_is_given()
    {
        var button = Patch("button", 0, 0, 100, 100).Add<Button>();
        button.Graphic!.Color = new Color(1, 0.5f, 0);
        button.Owner.Add<StateTint>().Disabled = new Color(0.5f, 0.5f, 0.5f);
        button.Interactable = false;
        Assert.Equal(new Color(0.5f, 0.25f, 0), button.Graphic.Color);
        button.Graphic.Color = Color.White;
        button.Interactable = true;
        Assert.Equal(Color.White, button.Graphic.Color);
    }

    [Fact]
    public void A_double_click_turns_a_switch_once()
    {
        var toggle = Patch("sound", 0, 0, 100, 100).Add<Toggle>();
        Tap(50, 50);
        RunFrames(12);
        Tap(50, 50);
        Assert.True(toggle.IsOn);
        RunFrames(30);
        Tap(50, 50);
        Assert.False(toggle.IsOn);
    }

    [Fact]
    public void One_of_a_group_of_toggles_is_always_on()
    {
        var group = Root.Add<ToggleGroup>();
        var calls = new List<string>();
        var tabs = new Toggle[3];
        for (int i = 0; i < tabs.Length; i++)
        {
            var tab = tabs[i] = Patch("tab" + i, i * 100, 0, 100, 100).Add<Toggle>();
            tab.Group = group;
            tab.Changed.Add(isOn => calls.Add(tab.Owner.Name + (isOn ? "+" : "-")));
        }

        tabs[0].SetWithoutNotify(true);
        Tap(150, 50);
        RunFrames(30);
        Tap(150, 50);
        Assert.Equal(["tab0-", "tab1+"], calls);
        Assert.True(tabs[1].IsOn && tabs[1].State.IsSelected);
    }

    [Theory]
    [InlineData(BarDirection.LeftToRight, false, 50, 2.5f)]
    [InlineData(BarDirection.RightToLeft, false, 50, 7.5f)]
    [InlineData(BarDirection.LeftToRight, true, 50, 2)] // halves go to the even number
    [InlineData(BarDirection.LeftToRight, false, 900, 10)]
    public void A_slider_follows_the_finger(BarDirection direction, bool wholeNumbers, float x, float value)
    {
        var slider = CreateSlider();
        (slider.Max, slider.Direction, slider.WholeNumbers) = (10, direction, wholeNumbers);
        float told = -1;
        slider.Changed.Add(v => told = v);
        Press(110, 50);
        MoveTo(x, 50);
        Assert.Equal((value, value), (slider.Value, told));
        Assert.Equal(slider.NormalizedValue * 200, slider.Fill!.Width, 0.01f);
    }

    [Fact]
    public void A_slider_can_be_set_silently_and_keeps_its_value_in_range()
    {
        var slider = CreateSlider();
        int calls = 0;
        slider.Changed.Add(_ => calls++);
        slider.SetWithoutNotify(0.5f);
        Assert.Equal((0.5f, 0), (slider.Value, calls));
        slider.Max = 0.25f;
        Assert.Equal((0.25f, 1), (slider.Value, calls));

        var picture = slider.Fill!.Owner.Add<Image>();
        (picture.Fill, slider.Max, slider.Value) = (FillDirection.LeftToRight, 1, 0.75f);
        Assert.Equal(0.75f, picture.FillAmount);
    }

    Slider CreateSlider()
    {
        var o = Patch("slider", 0, 0, 200, 100);
        var slider = o.Add<Slider>();
        slider.Fill = Rect.Of(Box("fill", 0, 0, 0, 0, o));
        slider.Handle = Rect.Of(Box("handle", 0, 0, 20, 20, o));
        slider.Fill!.AnchoredPosition = slider.Handle!.AnchoredPosition = Vector2.Zero;
        return slider;
    }
}
