using Core.Lives;
using Core.News;
using Core.Shop.Data;
using Game.Tests.Backend;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Game.Tests.News;

public sealed class NewsTests : OnlineTest
{
    static NewsFeedService News => NewsFeedService.Instance;

    [Fact]
    public void A_gift_is_paid_once_an_account_and_one_that_cannot_be_paid_whole_waits()
    {
        Server.Change(state =>
            state.News.AddRange([Gift("late", 20, "coin"), Gift("odd", 5, "coin", "kite"), Gift("early", 10, "coin", "coin")]));
        StartInSync();
        Until(() => News.HasPending);
        Assert.Equal(["early", "late"], News.Pending.Select(static item => item.Id));
        var first = News.Pending[0];
        Assert.Equal((true, false, 1200), (News.Claim(first), News.Claim(first), Coins.Value));
        Sync();

        Kill();
        StartInSync();
        Until(() => News.HasPending);
        Assert.Equal("late", Assert.Single(News.Pending).Id);
        Assert.All(TakeProblems(), static problem => Assert.Contains("'kite'", problem));
    }

    [Fact]
    public void A_gift_of_lives_that_are_not_missing_replaces_the_next_lost_ones()
    {
        Server.Change(state => state.News.Add(Gift("lives", 1, "life")));
        StartInSync();
        Until(() => News.HasPending);
        Assert.True(News.Claim(News.Pending[0]));
        LifeService.Instance.DebugRemoveLife();
        Rest();
        Assert.Equal(5, LifeService.Instance.Lives);
    }

    [Fact]
    public void A_gift_is_paid_once_whenever_the_game_is_killed()
    {
        Server.Change(state => state.News.Add(Gift("gift", 1, "coin", "life_unlimited")));
        StartInSync();
        Until(() => News.HasPending);
        ClaimPaysOnceWheneverKilled(
            static () => News.Pending.ToList().ForEach(static item => News.Claim(item)), static () => News.LiveIds().Count > 0);
    }

    [Fact]
    public void A_gift_that_overtakes_an_older_answer_is_kept()
    {
        Start();
        Server.Faults.Delay = TimeSpan.FromSeconds(1);
        Until(() => CallsOf("GetNewsFeed") == 1 && Server.Faults.IsHolding);
        Server.Change(state => state.News.Add(Gift("gift", 1, "coin")));
        Await(Server.Push.OnNewsReceived(new(Server.Read(static state => state.News[0]))));
        Until(() => News.HasPending);
    }

    /// <summary>The server has removed them already.</summary>
    [Fact]
    public void A_gift_of_no_ads_alone_is_shown()
    {
        var verdict = NewsFeedRules.Evaluate(Gift("quiet", 1, "no_ads"), static _ => false, static _ => null, out var item, out _);
        Assert.Equal((NewsFeedRules.Verdict.Ready, GameResourceType.NoAds), (verdict, Assert.Single(item!.Display).Type));
    }

    [Theory]
    [InlineData("switch")]
    [InlineData("5")]
    [InlineData("{")]
    [InlineData("""["gift"]""")] // claimed on another device meanwhile
    public void A_claim_that_could_be_a_second_one_pays_nothing(string obstacle)
    {
        Server.Change(state => state.News.Add(Gift("gift", 1, "coin")));
        StartInSync();
        Until(() => News.HasPending);
        if (obstacle == "switch") Backend.SwitchInProgress = true;
        else Config.Set("news_claimed", obstacle, ConfigFlags.Synced);
        Assert.Equal((false, 1000), (News.Claim(News.Pending[0]), Coins.Value));
        TakeProblems();
    }

    [Theory]
    [InlineData(0, false, true)]
    [InlineData(13_600, false, true)] // a day ago to the second
    [InlineData(13_599, false, false)]
    [InlineData(13_599, true, true)] // else it would be paid again
    [InlineData(long.MaxValue, false, true)]
    public void The_ledger_forgets_only_what_has_long_expired_and_left_the_feed(long expiry, bool isInFeed, bool isKept)
    {
        var ledger = new NewsClaimLedger();
        ledger.Add("a", expiry);
        ledger = NewsClaimLedger.Parse(ledger.Serialize());
        ledger.Prune(100_000, new HashSet<string> { isInFeed ? "a" : "b" });
        Assert.Equal(isKept, ledger.Contains("a"));
    }

    [Fact]
    public void A_command_runs_once_on_a_device_and_a_damaged_one_never()
    {
        Server.Change(
            state => state.News.AddRange([Command("ok", """{"command_type":"send_bug_report"}"""), Command("bad", "[]")]));
        for (int start = 0; start < 2; start++)
        {
            StartInSync();
            Until(() => News.LiveIds().Count == 2 && Engine.Device.Preferences.Has("push_commands_done"));
            Until(() => Logged("Remote bug report for ok"));
            Kill();
        }

        Assert.Equal((1, false), (LinesWith("recorded as done"), Logged("Push command bad (")));
        TakeProblems();
    }

    static NewsItemDto Command(string id, string data) => new() { Id = id, Topic = "push_command", Data = data };

    static NewsItemDto Gift(string id, long created, params string[] rewards) => new()
    {
        Id = id,
        Topic = "reward",
        CreatedAtEpochSeconds = created,
        Rewards = [.. rewards.Select(static reward => new ShopRewardDto { Id = reward, Amount = 100 })],
    };
}
