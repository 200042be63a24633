using Core.Economy;
using Core.Gameplay;
using Core.Gameplay.UI;
using Engine.Dynamics;
using Engine.UI;
using Engine.UI.Events;

namespace Game.Tests.UI;

public sealed class AddMovesTests : LosingTest
{
    static bool OffersVideo => Part(Hub.AddMovesUI, "VideoButton").ActiveSelf;

    [Theory]
    [InlineData(2, 5)]
    [InlineData(3, 10)]
    [InlineData(6, 10)]
    [InlineData(7, 15)]
    [InlineData(99, 15)]
    public void More_balls_are_offered_the_more_often_the_level_was_failed(int fails, int balls)
    {
        Saved("current_level_fail_count").Value = fails;
        Assert.Equal(balls, Hub.AddMovesUI.Get<AddMovesPopup>()!.GetAddMoveCount());
    }

    [Fact]
    public void Each_continue_costs_more_and_a_double_tap_pays_once()
    {
        Coins.Value = 20_000;
        StartLevel();
        foreach (int price in new[] { 900, 1900, 3900, 3900 })
        {
            RunOutOfBalls();
            int before = Coins.Value;
            Click(Hub.AddMovesUI, "PlayOnButton");
            Click(Hub.AddMovesUI, "PlayOnButton");
            RunSeconds(1);
            Assert.Equal((before - price, 5, false), (Coins.Value, Level.MovesRemaining, Hub.AddMovesUI.IsShown));
        }
    }

    [Fact]
    public void The_offer_closes_and_costs_nothing_when_a_fuse_clears_the_level_behind_it()
    {
        StartLevel();
        RunOutOfBalls();
        foreach (var toy in Obstacle.Alive.ToArray()) toy.FallOff();
        RunSeconds(0.3);
        Assert.Equal((AttemptState.Won, false), (Level.State, Hub.AddMovesUI.IsShown));
        Assert.Equal(1000 + Level.LastReward, Coins.Value);
        Assert.False(Physics.IsSteppedByScript);
    }

    [Fact]
    public void The_counter_shows_bought_balls_when_they_land_or_their_flight_is_cut_short()
    {
        Coins.Value = 5000;
        StartLevel();
        var counter = MoveCounterView.Instance!.Owner.GetBelow<Text>()!;
        foreach (var end in new Action[] { () => RunSeconds(1), MovesIconFlightFX.Instance!.Stop })
        {
            RunOutOfBalls();
            Click(Hub.AddMovesUI, "PlayOnButton");
            RunSeconds(0.3);
            Assert.Equal("0", counter.Value);
            end();
            Assert.Equal("5", counter.Value);
        }
    }

    [Fact]
    public void Declining_costs_one_life_and_says_so()
    {
        StartLevel();
        RunOutOfBalls();
        Click(Hub.AddMovesUI, "CloseButton");
        Click(Hub.AddMovesUI, "PlayOnButton");
        RunSeconds(0.5);

        Assert.Equal((4, 1000, AttemptState.Lost), (Lives.Value, Coins.Value, Level.State));
        Assert.True(Part(Hub.LevelFailUI, "Paid").IsActive);
    }

    [Fact]
    public void Videos_continue_three_times_in_a_day_and_take_the_place_of_offers()
    {
        Config.Set("addmoves_rewarded_unlock_level", 4);
        StartLevel();
        for (int left = 3; left > 0; left--)
        {
            RunOutOfBalls();
            Assert.Equal($"{left}/3", TextOf(Hub.AddMovesUI, "Uses"));
            Assert.False(Part(Hub.AddMovesUI, "Offers").ActiveSelf);
            Click(Hub.AddMovesUI, "VideoButton");
            FinishVideo();
            Assert.Equal(3, Level.MovesRemaining);
        }

        RunOutOfBalls();
        Assert.False(OffersVideo);
        Assert.True(Part(Hub.AddMovesUI, "Offers").ActiveSelf);
        Assert.Equal(930, Rect.Of(Part(Hub.AddMovesUI, "Frame"))!.Height);

        Pass(TimeSpan.FromHours(24));
        Assert.Equal(3, RewardedContinueAllowance.UsesLeft);
        RewardedContinueAllowance.Consume();
        Assert.Equal(2, RewardedContinueAllowance.UsesLeft);
    }

    [Fact]
    public void A_video_that_ends_after_the_attempt_costs_no_use_and_leaves_no_cover()
    {
        Config.Set("addmoves_rewarded_unlock_level", 4);
        StartLevel();
        RunOutOfBalls();
        Click(Hub.AddMovesUI, "VideoButton");
        Assert.True(Hub.FullScreenProgress.IsShown);
        Hub.CloseAllPopups();
        Hub.ReturnToMainMenu();
        FinishVideo();

        Assert.False(Hub.FullScreenProgress.IsShown);
        Assert.Equal(3, RewardedContinueAllowance.UsesLeft);
    }

    [Fact]
    public void A_video_adds_its_balls_to_those_whose_payment_came_meanwhile()
    {
        Config.Set("addmoves_rewarded_unlock_level", 4);
        StartLevel();
        RunOutOfBalls();
        Click(Hub.AddMovesUI, "VideoButton");
        LevelController.GrantBonusMoves(5, "late", PaymentMethod.Iap);
        AddMovesPopup.ContinueWith(5);
        FinishVideo();
        Assert.Equal((8, AttemptState.Playing, 2), (Level.MovesRemaining, Level.State, RewardedContinueAllowance.UsesLeft));
    }

    [Fact]
    public void The_peek_waits_for_the_new_badge_and_ends_with_the_popup()
    {
        Saved("current_level_fail_count").Value = 3;
        Hub.ShowAddMoves(true);
        var peek = Hub.AddMovesUI.Get<AddMovesPopupHoldToPeek>()!;
        var (sheet, pail) = (Part(Hub.AddMovesUI, "Sheet").Get<CanvasGroup>()!, Part(Hub.AddMovesUI, "Pail").Get<Image>()!);
        RunSeconds(0.8);
        Assert.Equal((false, "plus-5"), (peek.Enabled, Path.GetFileName(pail.Sprite!.Name)));
        RunSeconds(0.4);
        Assert.Equal((true, "plus-10"), (peek.Enabled, Path.GetFileName(pail.Sprite!.Name)));

        peek.OnPointerDown(new PointerEvent(0));
        Assert.Equal(0, sheet.Alpha);
        Hub.ShowAddMoves(false);
        Hub.ShowAddMoves(true);
        Assert.Equal((1, true), (sheet.Alpha, sheet.BlocksTouches));
    }

    /// <summary>The level goes on until the loading screen covers it.</summary>
    [Fact]
    public void An_offer_that_opens_while_a_reset_covers_the_level_doesnt_outlive_it()
    {
        StartLevel();
        Hub.CloseForReset();
        Hub.ShowLoadingForReset(null, null);
        Hub.ShowAddMoves(true);
        RunSeconds(2);
        Assert.Equal((true, false), (Hub.MainUI.IsActive, Hub.IsAnyBlockingUIShown));
    }

    [Fact]
    public void Quitting_costs_a_life_only_while_an_attempt_runs()
    {
        StartLevel();
        for (int i = 0; i < 2; i++)
        {
            Hub.QuitPopup.Show();
            Click(Hub.QuitPopup, "LeaveButton");
            RunSeconds(0.5);
            Assert.Equal((4, false, true), (Lives.Value, Hub.QuitPopup.IsShown, Hub.LevelFailUI.IsShown));
        }
    }
}
