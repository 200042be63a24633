using AppsFlyerSupport;
using Core.Economy;
using Core.LiveOps.InviteFriends;
using Core.Shop.Data;
using DorvoBrumo.Referrals;
using Engine.Loop;
using Game.Tests.Backend;
using ZarederIdeve.Contracts.Communication.HubDtos.Client;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace Game.Tests.Events.InviteFriends;

public sealed class InviteFriendsTests : OnlineTest
{
    const string Ladder = """
        {"unlock_level":1,"condition":"win_levels_2","steps":[
          {"required_invites":1,"rewards":[{"type":"coin","amount":100}]},
          {"required_invites":2,"rewards":[{"type":"Coin","amount":50}]},
          {"required_invites":3,"rewards":[{"type":"kite","amount":1}]}]}
        """;

    public InviteFriendsTests() => Server.Change(state =>
    {
        state.SetRemote("invite_friends_enabled", "true");
        state.SetRemote(InviteFriendsConfig.ConfigKey, Ladder);
    });

    static InviteFriendsService Invites => InviteFriendsService.Instance;

    static ReferralService Referrals => ReferralService.Instance;

    [Fact]
    public void Reached_steps_are_paid_once_and_one_with_unknown_rewards_waits()
    {
        StartWithInvites(4);
        Assert.Equal((2, 0, 1150), (Invites.ClaimPendingStepsForReveal(), Invites.ClaimPendingStepsForReveal(), Coins.Value));
        Assert.Equal((1, 3), (Invites.CurrentStep.Progress, Invites.CurrentStep.Target));
        Assert.Equal([new Reward(GameResourceType.Coin, 150)], Invites.GetPendingRevealRewards());
        Referrals.SetDebugAdditionalInviteCount(50);
        Assert.Equal((0, 1), (Invites.PendingStepCount, LinesWith("Unknown reward type 'kite'")));

        // As if the counters hadn't reached the disk.
        Config.Set("invite_friends_claimed_steps", 0, ConfigFlags.Synced);
        Config.Set("invite_friends_consumed_invites", 0, ConfigFlags.Synced);
        Assert.Equal((2, 1150), (Invites.ClaimPendingStepsForReveal(), Coins.Value));
    }

    [Fact]
    public void Paid_steps_are_reported_although_a_listener_throws()
    {
        StartWithInvites(4);
        Invites.Changed += static () => throw new InvalidOperationException("broken listener");
        Assert.Equal(2, Invites.ClaimPendingStepsForReveal());
        Assert.Contains(TakeProblems(), static problem => problem.Contains("broken listener"));
    }

    [Fact]
    public void Reached_steps_are_paid_once_whenever_the_game_is_killed()
    {
        StartWithInvites(4);
        ClaimPaysOnceWheneverKilled(
            static () =>
            {
                Referrals.SetDebugAdditionalInviteCount(4);
                Invites.ClaimPendingStepsForReveal();
            },
            CanClaim);
    }

    [Fact]
    public void A_new_condition_counts_from_zero_but_keeps_the_steps_and_the_bonus()
    {
        StartWithInvites(2);
        Assert.Equal((true, false), (Invites.GrantTutorialInvite(), Invites.GrantTutorialInvite()));
        Invites.ClaimPendingStepsForReveal();
        Sync();
        Server.Change(state => state.SetRemote(InviteFriendsConfig.ConfigKey, Ladder.Replace("levels_2", "levels_9")));
        StartInSync();
        Until(() => Invites.ConsumedInvites == 1);
        Assert.Equal(2, Invites.ClaimedSteps);
    }

    [Fact]
    public void An_invitation_outlasts_a_kill_and_a_lost_answer_and_counts_when_the_levels_are_won()
    {
        StartInSync();
        string inviter = Backend.PlayerId;
        StartInSync("friend");
        Server.Faults.DropNextAnswer("ReportReferralAttribution");
        AppsFlyerManager.Instance.OnConversionDataSuccess($$"""{"af_sub1":"{{inviter}}","campaign":"player_invite"}""");
        Until(() => CallsOf("ReportReferralAttribution") == 1);

        StartInSync();
        Until(() => Logged("Referral attribution accepted") && Referrals.ReferrerProfile?.PlayerId == inviter);
        Reach(2);
        Assert.Equal("", ReferralService.ProgressSentTokens);
        Reach(3);
        Assert.Equal($"win_levels_2:{Referrals.Attribution!.Id}", ReferralService.ProgressSentTokens);

        StartInSync("first");
        Until(() => Invites.TotalInvites == 1);

        void Reach(int level)
        {
            Level.Value = level;
            Await(Backend.Progress.SyncProgressAsync());
        }
    }

    [Fact]
    public void A_friend_who_is_pushed_again_completes_once()
    {
        StartWithInvites(0);
        int completions = 0, pushes = 0;
        Referrals.RefereeConditionCompleted += (_, _) => completions++;
        Referrals.AttributionUpdated += _ => pushes++;
        foreach (int progress in new[] { 0, 1, 1 })
        {
            var friend = new ReferralAttribution { Id = "a", Progressions = new() { ["win_levels_2"] = progress } };
            Await(Server.Push.OnReferralAttributionUpdated(new OnReferralAttributionUpdatedDto(friend)));
        }

        Until(() => pushes == 3);
        Assert.Equal((1, 1), (completions, Invites.TotalInvites));
    }

    [Fact]
    public void A_friend_who_completes_while_an_older_answer_is_on_its_way_counts()
    {
        StartWithInvites(0);
        var friend = new ReferralAttribution { Id = "a", ReferrerPlayerId = Backend.PlayerId, UpdatedAt = Clock.GetUtcNow().UtcDateTime };
        Server.Change(state => state.Referrals.Add(friend));
        Server.Faults.Delay = TimeSpan.FromSeconds(5);
        Referrals.FetchRefereeUpdatesAsync().Forget();
        Until(() => Server.Faults.IsHolding);
        var completed = new ReferralAttribution
        {
            Id = friend.Id,
            UpdatedAt = friend.UpdatedAt.AddSeconds(1),
            Progressions = new() { ["win_levels_2"] = 1 },
        };
        Await(Server.Push.OnReferralAttributionUpdated(new OnReferralAttributionUpdatedDto(completed)));
        Rest();
        Assert.Equal(1, Invites.TotalInvites);
    }

    [Fact]
    public void A_friend_whom_a_failed_answer_has_hidden_still_counts_after_a_newer_one_was_pushed()
    {
        StartWithInvites(0);
        var start = Clock.GetUtcNow().UtcDateTime;
        Add("known", 0);
        FetchUntil(() => Invites.TotalInvites == 1);
        Add("missed", 1);
        Server.Faults.CrashNext("GetRefereeAttributions");
        FetchUntil(() => Logged("GetRefereeAttributions returned no usable response"));
        Await(Server.Push.OnReferralAttributionUpdated(new OnReferralAttributionUpdatedDto(Add("pushed", 2))));
        Until(() => Invites.TotalInvites == 2);
        FetchUntil(() => Invites.TotalInvites == 3);
        TakeProblems();

        // All friends are asked for again when the file that remembers them is gone.
        GlobalSave.SaveToDisk();
        Kill();
        LocalDatabaseService.Close("referee_attributions");
        File.Delete(Directory.GetFiles(App.DataFolder, "referee_attributions.db", SearchOption.AllDirectories).Single());
        StartInSync();
        Until(() => Invites.TotalInvites == 3);

        ReferralAttribution Add(string id, int seconds)
        {
            var friend = new ReferralAttribution
            {
                Id = id,
                ReferrerPlayerId = Backend.PlayerId,
                UpdatedAt = start.AddSeconds(seconds),
                Progressions = new() { ["win_levels_2"] = 1 },
            };
            Server.Change(state => state.Referrals.Add(friend));
            return friend;
        }

        void FetchUntil(Func<bool> isDone)
        {
            Referrals.FetchRefereeUpdatesAsync().Forget();
            Until(isDone);
        }
    }

    [Theory]
    [InlineData("{", "")]
    [InlineData("null", "returned null")]
    [InlineData("""{"steps":null}""", "steps is empty")]
    [InlineData("""{"steps":[null]}""", "steps[0] is missing")]
    [InlineData("""{"steps":[{"rewards":[{}]}]}""", "steps[0].required_invites=0")]
    [InlineData("""{"steps":[{"required_invites":1,"rewards":[{}]}],"prestige_steps":[null]}""", "prestige_steps[0].invites")]
    public void A_faulty_document_is_reported_once_and_hides_the_feature(string json, string reason)
    {
        Assert.Null(InviteFriendsConfig.Parse(json) ?? InviteFriendsConfig.Parse(json));
        Assert.Equal(1, LinesWith("the feature stays hidden"));
        Assert.True(Logged(reason));
    }

    [Fact]
    public void Prestige_steps_repeat_behind_the_ladder()
    {
        var config = InviteFriendsConfig.Parse(
            Ladder[..^1] + ""","prestige_steps":[{"invites":4,"rewards":[{}]},{"invites":10,"rewards":[{}]}]}""")!;
        Assert.Equal([1, 3, 6, 10, 20, 24, 34], Enumerable.Range(0, 7).Select(config.GetCumulativeTarget));
    }

    void StartWithInvites(int count)
    {
        StartInSync();
        Until(CanClaim);
        Step();
        Referrals.SetDebugAdditionalInviteCount(count);
    }

    bool CanClaim() => Invites.IsUnlocked && InviteFriendsService.IsPlayerSaveSettled && CallsOf("GetRefereeAttributions") > 0
        && !Backend.Link.IsWaitingForAnswer;
}
