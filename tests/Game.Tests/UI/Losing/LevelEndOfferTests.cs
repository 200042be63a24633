using Core.Economy;
using Core.Gameplay;
using Core.Shop;
using Core.Shop.Data;
using Desktop.Store;
using DorvoBrumo.IAP;
using Engine.UI.Widgets;

namespace Game.Tests.UI;

public sealed class LevelEndOfferTests : LosingTest
{
    [Theory]
    [InlineData(""" "min_install_days": 30 """, 29, false, false)]
    [InlineData(""" "max_install_days": 7 """, 7, false, true)]
    [InlineData(""" "max_install_days": 7 """, 8, false, false)]
    [InlineData(""" "max_install_days": 0 """, 900, false, true)]
    [InlineData(""" "non_payers_only": true """, 0, true, false)]
    [InlineData(""" "payers_only": true """, 0, false, false)]
    [InlineData(""" "payers_only": true """, 0, true, true)]
    [InlineData(""" "min_level": 1 """, 0, false, false)]
    public void An_offer_is_shown_only_to_those_it_is_for(string condition, int days, bool payer, bool isEligible)
    {
        Config.Set(Egos.ConfigKey, $$"""{"offers": [{"sku": "a", {{condition}}}]}""");
        Assert.Equal(isEligible, Eligible(days, payer).Count == 1);
    }

    [Fact]
    public void A_bad_member_costs_only_itself()
    {
        Config.Set(Egos.ConfigKey, """
            {"enabled": true, "offers": [7, null, {"sku": "a", "price_usd": "NaN", "min_level": "soon", "badge": null, "rewards": [
              null, {"id": "no_ads", "amount": 1}, {"id": "life", "amount": 2}, {"id": "coin", "amount": "50"}, {"id": "rocket"}]},]}
            """);

        Assert.Equal([new Reward(GameResourceType.Coin, 50)], Eligible().Single().ResolveRewards());
        Assert.Collection(TakeProblems(),
            static first => Assert.Contains("offers[0]'", first),
            static second => Assert.Contains("price_usd'", second),
            static third => Assert.Contains("min_level'", third));
    }

    /// <summary>Whatever happens to the offers, the popup must open: it is the only way out of the level.</summary>
    [Fact]
    public void A_document_that_cant_be_read_is_none()
    {
        Config.Set(Egos.ConfigKey, """{"enabled": true, "enabled": true, "offers": [{"sku": "a", "min_level": "soon"}]}""");
        Assert.Null(Egos.Remote);
        Assert.Contains("Failed to parse ego_config", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void A_one_time_offer_pays_even_after_it_left_the_document_and_is_not_shown_again()
    {
        const string Document = """{"offers": [{"sku": "app.a", "one_time": true, "rewards": [{"id": "coin", "amount": 50}]}]}""";
        Config.Set(Egos.ConfigKey, Document);
        Config.Set(Egos.ConfigKey, """{"enabled": true}""");
        RunFrames(1);
        IAPService.Instance.Buy("app.a", null);
        WaitForStore();
        Config.Set(Egos.ConfigKey, Document);

        Assert.Equal(1050, Coins.Value);
        Assert.Empty(Eligible());
    }

    [Fact]
    public void A_bought_page_continues_the_level_once()
    {
        BuyFirstPage();
        WaitForStore();

        Assert.Equal((2000, 5, AttemptState.Playing), (Coins.Value, Level.MovesRemaining, Level.State));
        Assert.False(Hub.AddMovesUI.IsShown);
        string[] events = SentEvents.Take();
        Assert.Single(
            events, static text => text.Contains("\"show_method\":\"initial\"") && text.Contains("\"popup\":\"add_moves\""));
        Assert.Single(events, static text => text.Contains("\"close_reason\":\"purchased\""));
    }

    /// <param name="takesRecords">For the server, in a file that only grows.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Balls_that_a_full_disk_doesnt_take_continue_the_level_and_are_paid_once(bool takesRecords)
    {
        StartLevel();
        RunOutOfBalls();
        string disk = FillDisk();
        if (!takesRecords) LocalDatabaseService.Close("persistent_jobs");
        PressBuy();
        WaitForStore();
        var continued = (2000, 5, AttemptState.Playing);
        Assert.Equal(continued, (Coins.Value, Level.MovesRemaining, Level.State));

        MakeRoom(disk);
        Assert.Equal(continued, (Coins.Value, Level.MovesRemaining, Level.State));
        TakeProblems();
        KillAndStart();
        Assert.Equal((2000, true), (Coins.Value, IAPService.Instance.HasPendingUploads));
    }

    [Theory]
    [InlineData(false, 1000)]
    [InlineData(true, 1900)]    // they are worth what playing on costs
    public void Balls_that_are_paid_late_continue_the_level_if_it_is_not_over(bool isOver, int coins)
    {
        Store.Behaviour = StoreBehaviour.Defer;
        BuyFirstPage();
        WaitForStore();
        Hub.ShowAddMoves(false);
        if (isOver) Level.NotifyLevelQuit();
        else Hub.ShowAddMoves(true);
        Store.Behaviour = StoreBehaviour.Accept;
        Store.ApproveDeferred();
        AwaitDelivery();

        Assert.Equal(1000 + coins, Coins.Value);
        Assert.Equal(isOver ? (0, AttemptState.Lost) : (5, AttemptState.Playing), (Level.MovesRemaining, Level.State));
        Hub.PurchaseCompletedUI.Get<PurchaseCompletedPopup>()!.OnActionButtonClicked();
        Assert.True(Hub.ShopResults.IsShown);
        TakeProblems();
    }

    [Theory]
    [InlineData(0, 0, 0, true)]
    [InlineData(2, 0, 2, false)]
    [InlineData(2, 0, 3, true)]
    [InlineData(2, 1, 0, true)]
    public void Pages_come_at_the_first_failure_at_a_repeated_one_and_to_save_a_streak(int fails, int here, int streak, bool shown)
    {
        (Saved("fail_count").Value, Saved("current_level_fail_count").Value) = (fails, here);
        Saved("current_win_streak").Value = streak;
        Hub.ShowAddMoves(true);
        Assert.Equal(shown, Part(Hub.AddMovesUI, "Offers").ActiveSelf);
    }

    static List<EgoDto> Eligible(int days = 0, bool payer = false)
    {
        RunFrames(1);
        List<EgoDto> offers = [];
        Egos.GetEligible(offers, days, payer);
        return offers;
    }

    static void BuyFirstPage()
    {
        StartLevel();
        RunOutOfBalls();
        PressBuy();
    }

    static void PressBuy() => Hub.AddMovesUI.Get<EgoPageView>()!.Owner.Find("BuyButton")!.Get<Button>()!.Click();
}
