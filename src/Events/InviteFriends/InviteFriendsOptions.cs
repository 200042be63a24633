using Core.LiveOps;
using Core.LiveOps.InviteFriends;
using DorvoBrumo.Referrals;

namespace Core.Options;

/// <summary>The ladder of invitations, and who has invited whom.</summary>
sealed class InviteFriendsOptions : DebugOptions
{
    const string InviteCategory = "Invite Friends";

    [Option(InviteCategory, "Remote Switch")]
    public bool AB_InviteFriends_Enabled => InviteFriendsFeature.Enabled;

    [Option(InviteCategory, "Enabled")]
    public bool Invite_Friends_Enabled => DebugInvites.IsFeatureEnabled;

    [Option(InviteCategory, "Extra Invites")]
    public int Invite_Friends_Debug_Extra_Invites
    {
        get => ReferralService.DebugAdditionalInviteCount;
        set => DebugReferrals.SetDebugAdditionalInviteCount(value);
    }

    static InviteFriendsService DebugInvites => InviteFriendsService.Instance;

    static ReferralService DebugReferrals => ReferralService.Instance;

    [Option(InviteCategory, "Reset Claims")]
    public void Invite_Friends_Reset_Claims() => DebugInvites.ResetClaimsForDebug();

    [Option(InviteCategory, "Reset Intro Tutorial")]
    public void Invite_Friends_Reset_Intro_Tutorial() => DebugInvites.ResetIntroForDebug();

    [Option(InviteCategory, "Complete Last Stage")]
    public void Invite_Friends_Complete_Last_Stage()
    {
        var (invites, referrals) = (DebugInvites, DebugReferrals);
        if (invites.StepCount < 1)
        {
            Log.Warning("[InviteFriends] No config; cannot set up the last stage.");
            return;
        }

        if (invites.HasPrestige)
        {
            Log.Warning("[InviteFriends] The config has a prestige cycle, so the ladder never ends: "
                + "the last main stage claims like any other and the popup does not close itself.");
        }

        int needed = invites.JumpToLastStepForDebug();
        if (needed > 0) referrals.AddDebugAdditionalInviteCount(needed);
        Log.Message($"[InviteFriends] Ladder at stage {invites.StepCount}/{invites.StepCount}, +{needed} debug invite(s); "
            + $"pending={invites.PendingStepCount}. Close the panel to open the popup.");
        OpenInviteFriendsWhenPanelClosedAsync().Forget();
    }

    [Option(InviteCategory, "Reveal Last Stage Rewards")]
    public void Invite_Friends_Reveal_Last_Stage_Rewards()
    {
        int stage = DebugInvites.StepCount;
        if (stage < 1)
        {
            Log.Warning("[InviteFriends] No config; nothing to reveal.");
            return;
        }

        var rewards = InviteFriendsService.Instance.QueueRevealForDebug(stage - 1);
        if (rewards.Count == 0)
        {
            Log.Warning($"[InviteFriends] Stage {stage} has no rewards the client can grant.");
            return;
        }

        Log.Message($"[InviteFriends] Revealing stage {stage}'s {rewards.Count} reward(s): "
            + string.Join(", ", rewards.Select(static reward => $"{reward.Type} x{reward.Amount}")));
        MenuFlows.Enqueue<InviteFriendsEndRewardSequence>(isForced: true);
    }

    [Option(InviteCategory, "Reset Attribution")]
    public void Invite_Friends_Reset_Attribution() => DebugReferrals.ResetAttributionStateForDebug();

    [Option(InviteCategory, "Log State")]
    public void Invite_Friends_Log_State()
    {
        var (invites, referrals) = (DebugInvites, DebugReferrals);
        string attribution = referrals.Attribution is { } own
            ? $"id={own.Id}, referrer={own.ReferrerPlayerId}, source={own.Source}" : "none";
        string profile = referrals.ReferrerProfile is { } inviter ? $"{inviter.Username}/{inviter.PlayerId}" : "none";
        string tokens = ReferralService.ProgressSentTokens is { Length: > 0 } sent ? sent : "none";
        Log.Message($"[InviteFriends] attribution={attribution}, referees={referrals.RefereeAttributions.Count}, "
            + $"total={invites.TotalInvites} (bonus={invites.BonusInvites}), step={invites.ClaimedSteps}/{invites.StepCount}, "
            + $"progress={invites.CurrentStep.Progress}/{invites.CurrentStep.Target}, consumed={invites.ConsumedInvites}, "
            + $"pending={invites.PendingStepCount}, unlock_seen={invites.UnlockSeen}, progress_sent_tokens={tokens}, "
            + $"referrer_profile={profile}, last_deep_link_referrer={ReferralService.LastDeepLinkReferrerId ?? "none"}");
    }

    static async Promise OpenInviteFriendsWhenPanelClosedAsync()
    {
        while (DebugConsole.IsVisible) await Promise.NextFrame();
        if (UIController.Instance != null) UIController.Instance.ShowInviteFriendsUI(true);
    }
}
