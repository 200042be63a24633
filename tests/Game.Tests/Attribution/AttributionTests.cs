using System.Text.Json.Nodes;
using AppsFlyerSupport;
using DorvoBrumo.Ads;
using DorvoBrumo.Referrals;
using Engine.Loop;
using ZarederIdeve.Contracts.Entities.Players;

namespace Game.Tests.Attribution;

public sealed class AttributionTests : GameTest
{
    [Theory]
    [InlineData("""{"click_event":{"deep_link_sub1":"b"},"referrer_id":"a"}""", "a")]
    [InlineData("""{"deep_link_sub1":" ","referrer_id":7}""", "7")]
    [InlineData("""{"data":" {\"af_sub1\":\"a\"}","deepLink":"{broken"}""", "a")]
    [InlineData("""{"data":{"data":{"data":{"af_sub1":"a"}}}}""", "a")]
    [InlineData("""{"data":{"data":{"data":{"data":{"af_sub1":"a"}}}}}""", null)]
    public void The_inviter_is_found_wherever_the_kit_puts_them(string json, string? inviter) =>
        Assert.Equal(inviter, AppsFlyerInviteReferral.Extract("deep_link", false, JsonNode.Parse(json)!.AsObject()).ReferrerId);

    [Theory]
    [InlineData("https://INVITE.topplebeach.example/VVPe/abc?x=1", "abc", true)]
    [InlineData("https://invite.topplebeach.example/vvpe/abc/def", "abc", false)]
    [InlineData("https://links.topplebeach.example/VVPe/", null, true)]
    [InlineData("https://elsewhere.example/a/b", "b", false)]
    [InlineData("/VVPe/abc", null, false)]
    public void A_link_tells_its_id_and_whether_it_is_ours(string link, string? id, bool isInvite) => Assert.Equal(
        (id, isInvite), (AppsFlyerManager.ExtractShortLinkId(link), ReferralService.TryParseInviteLink(link, out _, out _, out _)));

    [Fact]
    public void An_invite_link_that_reaches_the_running_game_is_reported_once()
    {
        const string invite = "https://invite.topplebeach.example/VVPe/abc";
        foreach (string link in (string[])["https://elsewhere.example/VVPe/abc", invite, invite]) App.OpenLink(link);

        string sent = Assert.Single(SentEvents.Take(), sent => sent.StartsWith("invite_link_opened"));
        Assert.Contains("\"is_cold_start\":0", sent);
    }

    /// <summary>The title picture is there before the services are.</summary>
    [Fact]
    public void An_invite_link_that_comes_before_anybody_listens_is_reported_too()
    {
        var clock = Time.Provider;
        StartAgain();
        App.OpenLink("https://invite.topplebeach.example/VVPe/abc");
        StartGame(clock);

        Assert.Single(SentEvents.Take(), sent => sent.StartsWith("invite_link_opened"));
    }

    [Fact]
    public void The_servers_verdict_overrules_the_campaign_for_good_and_an_override_lies_over_both()
    {
        var (segments, kit) = (SegmentationService.Instance, AppsFlyerManager.Instance);
        List<string> heard = [];
        segments.SegmentChanged += heard.Add;

        kit.OnConversionDataSuccess("""{"af_status":"Non-organic","campaign":"Spring_IAP_IAA"}""");
        kit.OnConversionDataSuccess("""{"campaign":"iaa again"}""");
        Assert.Equal("non_organic", Config.Get("af_conv_status", ""));
        segments.OnBackendAttribution(new PlayerAttribution { Segment = " Blended ", Campaign = "iap" });
        kit.OnConversionDataSuccess("""{"campaign":"iaa"}""");
        segments.SetDebugSegmentOverride("iap");
        Assert.Equal("blended", Config.Get(SegmentationService.CampaignTypeKey, ""));
        segments.SetDebugSegmentOverride("");

        Assert.Equal(["iaa", "blended", "iap", "blended"], heard);
        Assert.Equal("iap", Config.Get("af_conv_campaign", ""));
    }
}
