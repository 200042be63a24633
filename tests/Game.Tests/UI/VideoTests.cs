using Core.Boosters;
using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.DailyReward;
using Core.Lives;
using Core.Shop;
using Core.Shop.Data;
using Core.UI;
using DorvoBrumo.Ads;
using Engine.Content;

namespace Game.Tests.UI;

/// <summary>Rewarded videos, from the tap to the reward.</summary>
public sealed class VideoTests : LosingTest
{
    static Booster BigBall => Assets.Load<Booster>("features/boosters/BigBall");

    [Theory]
    [InlineData("life")]
    [InlineData("booster")]
    [InlineData("shop")]
    [InlineData("coins")]
    public void A_video_pays_the_moment_it_ends_whenever_the_game_is_killed(string reward)
    {
        OpenVideo(reward);
        ArrivesOnceWheneverKilled(
            static () => Scenes.FindComponent<RewardedAdStubView>()!.Close(rewarded: true),
            () => $"{Possessions()}, {(BigBall.AdCooldownRemainingMs > 0 ? "booster waits" : "booster ready")}, "
                + (ShopAdOffer.IsReady ? "shop ready" : "shop waits"));
    }

    [Fact]
    public void The_minutes_of_the_free_surprise_begin_when_it_is_claimed()
    {
        Config.Set(ShopAdOffer.ConfigKey, """{"enabled":true,"rewards":[{"id":"life_unlimited","amount":15,"weight":1}]}""");
        OpenVideo("shop");
        FinishVideo();
        RunSeconds(1);
        Assert.Equal((true, false), (Hub.ShopResults.IsShown, LifeService.Instance.HasUnlimited));
        Hub.ShopResults.Get<RewardResultsPopup>()!.OnClaimClicked();
        RunSeconds(3);
        Assert.True(LifeService.Instance.HasUnlimited);
    }

    [Theory]
    [InlineData(true, 200)]
    [InlineData(false, 100)]
    public void Daily_cards_that_are_switched_off_during_the_video_show_all_that_was_won(bool isWatched, int coins)
    {
        string cards = string.Join(',', Enumerable.Repeat("""{"t":0,"a":100,"w":1}""", 9));
        Config.Set("daily_reward_config", $$"""{"daily_reward_cards":[{{cards}}]}""");
        Config.Set("RA_SessionCount", 2);
        CurrentLevel.Value = 48;
        MainSequenceService.Instance.ExitInitialPhase();
        RunSeconds(0.5);
        Hub.DailyRewardEventUI.Show();
        RunSeconds(2);
        DailyRewardEventService.Instance.SelectCard(2);
        RunSeconds(1);
        Click(Hub.DailyRewardEventUI, "PlayAgainButton");
        RunFrames(2);
        Config.Set("daily_reward_enabled", false);
        RunSeconds(2);
        Assert.True(Hub.DailyRewardEventUI.IsShown);
        Scenes.FindComponent<RewardedAdStubView>()!.Close(isWatched);
        FinishVideo();
        RunSeconds(4);
        var results = Hub.DailyRewardResults.Get<RewardResultsPopup>()!.Results!;
        Assert.Equal(coins, Reward.Total(results.Rewards, GameResourceType.Coin));
    }

    void OpenVideo(string reward)
    {
        Lives.Value = 1;
        switch (reward)
        {
            case "life":
                Hub.ShowAddLives(true, fromLivesBadge: true);
                Click(Hub.AddLivesUI, "VideoButton");
                break;
            case "booster":
                Hub.ShowPurchaseBooster(true, BigBall, PurchaseBoosterPopup.SourceBoosterButton);
                Click(Hub.PurchaseBoosterUI, "VideoButton");
                break;
            case "shop":
                Hub.ShowShopUI(true);
                Click(Hub.ShopUI, "m_watchButton");
                break;
            default:
                StartLevel(48);
                Level.DebugForceSuccess();
                for (int i = 0; i < 20 && !Hub.LevelSuccessUI.IsShown; i++) RunSeconds(0.5);
                RunSeconds(0.5);
                Click(Hub.LevelSuccessUI, "m_doubleRewardButton");
                break;
        }

        RunFrames(2);
    }
}
