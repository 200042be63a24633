using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.WelcomeOffer;
using Core.Shop;
using Core.Shop.Data;
using Core.UI;
using DorvoBrumo.IAP;
using Engine.Audio;
using Engine.UI;

namespace Game.Tests.UI;

public sealed class CoinFlightTests : HubTest
{
    static RewardCoinCollector Collector => RewardCoinCollector.Instance!;

    static int Shown => int.Parse(Collector.CoinView!.Owner.FindBelow("Label")!.Get<Text>()!.Value.Replace("\u00A0", ""));

    [Theory]
    [InlineData(253, 747, 11)]
    [InlineData(3, 997, 4)]     // fewer than there are flying coins
    [InlineData(5000, 0, 3)]    // more than the balance
    public void The_counter_goes_up_coin_by_coin_to_the_balance(int reward, int first, int numbers)
    {
        var seen = new List<int>();
        Collector.PlayFrom(reward, Hub.MainUI);
        Collector.PlayFrom(1, Hub.MainUI);
        for (; Collector.IsPlaying; RunFrames(1)) seen.Add(Shown);
        Assert.Equal((first, 1000, numbers), (seen[0], Shown, seen.Append(Shown).Distinct().Count()));
        Assert.Equal(seen.Order(), seen);
        Assert.False(Collector.CoinView!.IsCollectAnimating);
    }

    [Fact]
    public void Coins_are_heard_when_the_first_one_lands()
    {
        int heard = 0, landed = 0;
        Collector.PlayFrom(253, Hub.MainUI);
        int first = Shown;
        for (int frame = 1; Collector.IsPlaying; frame++)
        {
            RunFrames(1);
            if (landed == 0 && Shown > first) landed = frame;
            if (heard == 0 && Scenes.FindComponents<AudioSource>().Exists(IsCoins)) heard = frame;
        }

        Assert.InRange(heard - landed, -2, 2);

        static bool IsCoins(AudioSource source) => source.IsPlaying && source.Clip!.Name.StartsWith("sound/coins");
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.3)]
    [InlineData(0.8)]
    public void Coins_in_the_air_land_at_once_for_a_player_in_a_hurry(double seconds)
    {
        Collector.PlayFrom(253, Hub.MainUI);
        RunSeconds(seconds);
        Collector.LandNow();
        RunFrames(4);
        Assert.Equal((false, 1000), (Collector.IsPlaying, Shown));

        Collector.PlayFrom(253, Hub.MainUI);
        RunSeconds(0.5);
        Assert.True(Collector.IsPlaying);
    }

    [Fact]
    public void Coins_that_come_during_a_play_keep_the_counter_held_for_the_next()
    {
        Collector.PlayFrom(50, Hub.MainUI);
        RewardCoinCollector.PendingReward = 25;
        RewardCoinCollector.HoldPendingDisplay();
        Collector.PlayIfPendingAsync().Forget();
        RunSeconds(2);
        Assert.True(Collector.CoinView!.IsCollectAnimating && RewardCoinCollector.HasPending);

        Collector.PlayIfPendingAsync().Forget();
        RunSeconds(2);
        Assert.False(Collector.CoinView.IsCollectAnimating || RewardCoinCollector.HasPending);
    }

    [Fact]
    public void Coins_count_in_the_menu_only_from_their_reveal_on()
    {
        PaidUnseen.Add([new(GameResourceType.Coin, 300)]);
        Variable.Get<IntVariable>("Int_Coin").Value += 300;
        RunFrames(1);
        Assert.Equal(1000, Shown);

        Collector.PlayFrom((int)Reward.Total(PaidUnseen.Take(), GameResourceType.Coin), Hub.MainUI);
        RunFrames(1);
        Assert.Equal(1000, Shown);
        RunSeconds(2);
        Assert.Equal(1300, Shown);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]    // the shop was opened from a level
    public void The_shop_counts_no_coins_either_that_are_granted_at_the_end_of_a_frame(bool isMenuShown)
    {
        Hub.ShowMainMenu(isMenuShown);
        Hub.ShowShopUI(true);
        RunSeconds(1);
        var label = Hub.ShopUI.Existing!.GetBelow<CoinView>()!.Label;
        string before = label.Value;
        Variable.Get<IntVariable>("Int_Coin").Value += 300;
        PaidUnseen.Add([new(GameResourceType.Coin, 300)]);
        Assert.Equal(before, label.Value);
    }

    [Fact]
    public void The_coins_of_an_offer_that_is_paid_at_the_end_of_a_frame_wait_for_its_reveal()
    {
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = 33;
        Config.Set("welcome_offer_config", """{"welcome_offer_min_session":1,"welcome_offer_rewards":[{"t":0,"a":70}]}""");
        MainSequenceService.Instance.ExitInitialPhase();
        WelcomeOfferService.Instance.DebugResetEvent();
        ShopProductRegistrar.TryGrantCatalogueRow(PurchaseDelivery.Simulated("welcome"));
        Assert.Equal((1070, 1000), (Collector.CoinView!.CoinValue, Shown));

        // A level can't reveal them, and sells for coins.
        Hub.ShowMainMenu(false);
        Hub.ShowShopUI(true);
        Assert.Equal("1\u00A0070", Hub.ShopUI.Existing!.GetBelow<CoinView>()!.Label.Value);
        Hub.ShowShopUI(false);
        Hub.ShowMainMenu(true);
        Assert.Equal(1000, Shown);
    }

    [Fact]
    public void A_purchase_that_is_revealed_over_other_coins_leaves_those_to_be_counted_up()
    {
        Hub.ShowNoAdsResults([new(GameResourceType.Coin, 70)], null, null);
        Hub.ShowShopResults([new(GameResourceType.Coin, 300)], null, null);
        var seen = new List<int>();
        foreach (var results in (ResultsSlot[])[Hub.ShopResults, Hub.NoAdsResults])
        {
            seen.Add(Shown);
            results.Get<RewardResultsPopup>()!.OnClaimClicked();
            for (; results.IsShown; RunFrames(1)) seen.Add(Shown);
        }

        Assert.Equal(seen.Order(), seen);
        Assert.Equal((630, 1000), (seen[0], Shown));
        Assert.Contains(930, seen);
    }

    [Fact]
    public void A_counter_that_nobody_sees_is_let_go_without_a_flight()
    {
        Hub.ShowMainMenu(false);
        RewardCoinCollector.PendingReward = 25;
        RewardCoinCollector.HoldPendingDisplay();
        Collector.PlayIfPendingAsync().Forget();
        Assert.Equal((false, 1000), (Collector.IsPlaying, Shown));
    }
}
