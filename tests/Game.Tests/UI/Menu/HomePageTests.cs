using System.Numerics;
using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.PowerPlay;
using Core.UI;
using Engine.Content;
using Engine.UI;

namespace Game.Tests.UI;

public sealed class HomePageTests : HubTest
{
    /// <summary>The test has the column to itself, whichever features ship.</summary>
    public HomePageTests()
    {
        foreach (var spawned in Column.Content!.Owner.Children) spawned.Destroy();
        RunFrames(1);
    }

    static MenuIconSlider Column => MenuIconSlider.Find(MenuIconSlider.Side.Left)!;

    [Fact]
    public void A_held_coin_counter_counts_up_to_the_balance_and_no_further()
    {
        var counter = Hub.MainUI.GetBelow<CoinView>()!;
        var text = counter.Owner.GetBelow<Text>()!;
        counter.BeginCollectAnimation(100);
        Variable.Get<IntVariable>("Int_Coin").Value = 130;
        Assert.Equal("100", text.Value);
        counter.AddToDisplayed(20);
        Assert.Equal("120", text.Value);
        counter.AddToDisplayed(int.MaxValue);
        Assert.Equal("130", text.Value);
        counter.EndCollectAnimation();
        Variable.Get<IntVariable>("Int_Coin").Value = 7;
        Assert.Equal("7", text.Value);
    }

    [Fact]
    public void A_seventh_button_turns_the_column_into_a_slider_once_no_reward_flies_to_it()
    {
        var buttons = AddButtons(6);
        Column.AcquireCollectLock();
        buttons.AddRange(AddButtons(3));
        Assert.False(Column.IsSliderMode);
        Column.ReleaseCollectLock();
        RunFrames(1);
        Assert.Equal((true, false), (Column.IsSliderMode, Column.IsFullyShown(buttons[8])));

        Column.ScrollBySlots(1);
        RunFrames(2);
        Column.ScrollBySlots(1);
        RunSeconds(0.5);
        Assert.Equal(404, Column.Content!.AnchoredPosition.Y, 0.1f);

        Column.ScrollIntoViewAsync(Rect.Of(buttons[8])).Forget();
        RunSeconds(0.5);
        Assert.Equal((false, true), (Column.IsFullyShown(buttons[0]), Column.IsFullyShown(buttons[8])));
    }

    [Fact]
    public void Buttons_stand_by_group_and_then_by_the_length_of_their_event()
    {
        var buttons = AddButtons(5);
        (LiveOpsButtonId, double)[] features =
        [
            (DartNightService.Instance.ButtonId, 100.9), (BrumoLeagueService.Instance.ButtonId, 100.2),
            (PowerPlayEventController.Instance.ButtonId, 500), (DailyTaskService.Instance.ButtonId, 1),
        ];
        foreach (var (button, feature) in buttons.Where((_, i) => i != 2).Zip(features))
            button.Add<FeatureButton>().Feature = feature;
        Hub.SettingsUI.Show();
        RunSeconds(1.1);
        Assert.Equal([4, 3, 2, 1, 0], buttons.Select(button => button.SiblingIndex - buttons[4].SiblingIndex));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // a screen has just gone, and its picture fades
    public void Buttons_change_places_only_while_nobody_can_press_them(bool isPicture)
    {
        var buttons = AddButtons(3);
        RunFrames(1);
        float Place(int button) => buttons[button].Position.Y;
        float[] places = [Place(0), Place(1), Place(2)];
        buttons[1].SetActive(false);
        buttons.AddRange(AddButtons(2));
        buttons[3].SiblingIndex = 0;
        buttons[0].SetActive(false);
        RunFrames(2);
        Assert.Equal([places[1], places[2]], [Place(3), Place(2)]);
        Assert.True(Place(4) < places[2]);

        if (isPicture) Hub.PastPicture.Owner.SetActive(true);
        else Hub.SettingsUI.Show();
        RunFrames(2);
        Assert.Equal(places[0], Math.Max(Place(3), Place(2)));
    }

    [Fact]
    public void The_tint_gives_a_lifted_button_back_and_a_show_overtakes_a_hide()
    {
        var (first, second) = (AddButtons(1)[0].Add<Canvas>(), AddButtons(1)[0].Add<Canvas>());
        var tint = Hub.TutorialTint!;
        tint.Show(first, Vector2.UnitX);
        RunSeconds(0.3);
        Assert.True(first.OverrideSorting && Hub.IsAnyBlockingUIShown);

        tint.Hide();
        RunFrames(2);
        tint.Show(second, Vector2.UnitX);
        RunSeconds(0.5);
        Assert.Equal((false, true, true), (first.OverrideSorting, second.OverrideSorting, Hub.IsTutorialTintShown));

        tint.Hide();
        RunSeconds(0.3);
        Assert.False(second.OverrideSorting || Hub.IsAnyBlockingUIShown);
    }

    static List<SceneObject> AddButtons(int count)
    {
        var template = Assets.Load<SceneObject>("ui/MenuButton");
        List<SceneObject> buttons = [.. Enumerable.Range(0, count).Select(_ => template.Clone(Column.Content!.Owner))];
        RunFrames(1);
        return buttons;
    }

    sealed class FeatureButton : Component, ILiveOpsPrioritizedButton, ILiveOpsButtonPriority
    {
        public (LiveOpsButtonId Id, double Score) Feature { get; set; }

        public ILiveOpsButtonPriority PrioritySource => this;

        public LiveOpsButtonId ButtonId => Feature.Id;

        public double CalculatePriorityScore() => Feature.Score;
    }
}
