using Core.Options;
using Engine.Input;
using Engine.Loop;

namespace Game.Tests.Options;

public sealed class OptionsTests : GameTest
{
    [Fact]
    public void Every_row_has_a_name_of_its_own_and_can_be_read_without_a_menu()
    {
        Assert.Empty(DebugConsole.Rows.CountBy(static row => row.Name).Where(static name => name.Value > 1).ToList());
        Assert.All(DebugConsole.Rows, static row => Assert.DoesNotContain("Exception: ", row.Read()));
    }

    [Theory]
    [InlineData("Booster_Big_Cannon", "-4", "0")]
    [InlineData("Booster_Big_Cannon", "5000", "999")]
    [InlineData("Gold", "1e20", "1000")]
    [InlineData("Physics_Gravity_Y", "NaN", "-24")]
    [InlineData("Physics_Rate", "300", "240")]
    public void What_is_typed_is_kept_in_range(string name, string typed, string shown)
    {
        Row(name).TryWrite(typed);
        Assert.Equal(shown, Row(name).Read());
    }

    [Fact]
    public void Another_physics_rate_keeps_the_steps_of_a_frame()
    {
        Row("Physics_Steps_Per_Frame").TryWrite("3");
        Row("Physics_Rate").TryWrite("240");
        Assert.Equal(3 / 240f - 0.0001f, Time.MaxDelta, 1e-6f);
    }

    [Fact]
    public void Closing_the_panel_disarms_a_button()
    {
        var button = new ArmedButton();
        DebugConsole.Show();
        Assert.False(button.Press() || button.Press());
        DebugConsole.Hide();
        Assert.Equal([false, false, true], [button.Press(), button.Press(), button.Press()]);
    }

    [Theory]
    [InlineData(new[] { 0, 8, 4 }, true)]
    [InlineData(new[] { 0, 0, 8, 4 }, false)] // a miss doesn't begin a new attempt
    public void The_secret_touches_switch_the_mode_on_until_the_next_launch(int[] cells, bool isOn)
    {
        PlayerInput.Connect();
        AdminModeManager.Instance.AreasToTouch = [0, 8, 4];
        foreach (int cell in cells)
        {
            var place = AdminModeManager.ConvertToScreenRect(cell).Center;
            foreach (var kind in new[] { InputKind.TouchBegan, InputKind.TouchEnded })
            {
                PlayerInput.Report(new InputEvent(kind, Position: place));
                RunFrames(1);
            }
        }

        Assert.Equal((isOn, isOn), (AdminMode.IsEnabled, DebugConsole.IsVisible));
        QuitAndStart();
        Assert.False(Config.Get("AdminModeEnabled", true));
    }

    static OptionRow Row(string name) => DebugConsole.Rows.Single(row => row.Name == name);
}
