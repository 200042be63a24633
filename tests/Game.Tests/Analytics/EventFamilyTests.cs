using Core.Analytics.LiveOps;
using Core.Analytics.Offers;
using Core.Analytics.Popups;
using Core.Economy;
using Core.Shop.Data;

namespace Game.Tests.Analytics;

/// <summary>The JSON of each family of events: consumers rely on every name and its position.</summary>
public sealed class EventFamilyTests : GameTest
{
    static readonly Reward[] s_rewards =
        [new(GameResourceType.Coin, 10), new(GameResourceType.Coin, 5), new(GameResourceType.BigBall, 1)];

    [Fact]
    public void Popups()
    {
        var context = new PopupContext(
            "booster", null, null, PopupCustomParams.Create().Add("owned", 3).Add("is_new", true).Add("item", null));
        TalvenAnalytics.SendEvent(new PopupOpenAnalyticsEvent(context));
        TalvenAnalytics.SendEvent(
            new PopupCloseAnalyticsEvent(new PopupContext(null, "auto", "g", null), null, shopOpened: true, 1200));
        string[] sent = SentEvents.Take();
        Assert.Equal(
            """popup_open {"popup_name":"booster","popup_id":"ID","open_method":"manual","game_guid":null,"custom_parameters":{"owned":3,"is_new":1,"item":null}}""",
            sent[0].Replace(context.Id, "ID"));
        Assert.EndsWith(
            "\"open_method\":\"auto\",\"game_guid\":\"g\",\"close_method\":\"hidden\",\"shop_opened\":1,\"open_ms\":1200,\"custom_parameters\":{}}",
            sent[1]);
    }

    [Fact]
    public void Offers()
    {
        var context = new OfferContext("step_offer", "i");
        OfferAnalytics.SendShown(context, null, null, null, 1);
        OfferAnalytics.SendStepClaimed(
            context.WithOfferId("o") with { GameGuid = "g" }, 2, null, OfferItems.FromRewards(s_rewards), true, null);
        OfferAnalytics.SendPurchaseFailed(context, "p", "sku", null, null, OfferCustomParams.Create().Add("share", 0.5));
        Assert.Equal(
            [
                """offer_shown {"offer_type":"step_offer","offer_instance_id":"i","offer_id":null,"trigger":"manual","placement":"main_menu","slot_index":null,"options_count":1,"custom_parameters":{}}""",
                """offer_step_claimed {"offer_type":"step_offer","offer_instance_id":"i","offer_id":"o","game_guid":"g","step_number":2,"step_type":"free","claimed_item":"bundle","claimed_amount":1,"claimed_items_json":"[{\u0022item\u0022:\u0022coin\u0022,\u0022amount\u0022:15},{\u0022item\u0022:\u0022big_ball\u0022,\u0022amount\u0022:1}]","is_auto_claim":1,"grant_id":"","custom_parameters":{}}""",
                """offer_purchase_failed {"offer_type":"step_offer","offer_instance_id":"i","offer_id":null,"purchase_guid":"p","failure_stage":"store","reason":null,"custom_parameters":{"share":0.5,"product_id":"sku"}}""",
            ],
            SentEvents.Take());
    }

    [Fact]
    public void Live_events()
    {
        var context = new LiveOpsContext("daily_task", Variant: LiveOpsVariants.DailyTask(false, 3, 7));
        LiveOpsAnalytics.RunStarted(context);
        LiveOpsAnalytics.StepCompleted(context with { RunId = "r" }, "s", 1, null, false, s_rewards, "grant", adAttemptId: "ad");
        Assert.Equal(
            [
                """liveops_run_started {"liveops_name":"daily_task","liveops_id":"","lobby_id":null,"variant":"legacy_v7","run_id":null,"liveops_parameters":{}}""",
                """liveops_step_completed {"liveops_name":"daily_task","liveops_id":"","lobby_id":null,"variant":"legacy_v7","run_id":"r","step_id":"s","step_index":1,"step_type":"step","is_auto_claim":0,"reward_coin":15,"reward_big_ball":1,"grant_id":"grant","ad_attempt_id":"ad","liveops_parameters":{}}""",
            ],
            SentEvents.Take());
        Assert.Equal(["[LiveOpsAnalytics] liveops_run_started for daily_task without a run_id."], TakeProblems());
    }

    public static TheoryData<ShopManifestEntry, string?, long?> Products => new()
    {
        { new() { RemovesAds = true }, "no_ads", 1 },
        { new() { RemovesAds = true, RemoveAdsMinutes = 60 }, "no_ads_timed", 60 },
        { new() { RemovesAds = true, Rewards = [new() { Type = GameResourceType.NoAds, Amount = 1 }] }, "no_ads", 1 },
        { new() { RemovesAds = true, Rewards = [new() { Type = GameResourceType.Coin, Amount = 5 }] }, "bundle", 1 },
        { new(), null, null },
    };

    [Theory, MemberData(nameof(Products))]
    public void A_product_is_named_by_its_one_item(ShopManifestEntry entry, string? item, long? amount) =>
        Assert.Equal(
            (item, amount), (OfferItems.FromManifestEntry(entry).PrimaryItem, OfferItems.FromManifestEntry(entry).PrimaryAmount));

    [Fact]
    public void An_offer_in_the_menu_says_what_made_it_appear()
    {
        long before = TimeUtility.UnixMilliseconds - 1;
        Assert.Equal("session_start", OfferMenuVisits.TriggerFor(before));
        OfferMenuVisits.OnMenuEnabled();
        Assert.Equal("session_start", OfferMenuVisits.TriggerFor(before));
        Assert.Equal("schedule", OfferMenuVisits.TriggerFor(before + 1));
        OfferMenuVisits.OnMenuEnabled();
        Assert.Equal("menu_return", OfferMenuVisits.TriggerFor(before));
    }
}
