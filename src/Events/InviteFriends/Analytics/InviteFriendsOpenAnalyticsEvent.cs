using System.Text.Json;
using DorvoBrumo.Referrals.Analytics;

namespace Core.LiveOps.InviteFriends;

/// <summary>The screen of the invitations was opened.</summary>
public sealed class InviteFriendsOpenAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendsOpenAnalyticsEvent(InviteFriendsService service, InviteFriendsOpenSource source)
    {
        var step = service.CurrentStep;
        Add("total_invites", service.TotalInvites);
        Add("claimed_steps", service.ClaimedSteps);
        Add("step_count", service.StepCount);
        Add("step_progress", step.Progress);
        Add("step_target", step.Target);
        Add("open_source", JsonNamingPolicy.SnakeCaseLower.ConvertName(source.ToString()));
        Add("has_pending_claim", service.HasPendingClaim);
    }

    public override string event_name => "invite_friends_open";

    public override bool SendToThirdParty => false;
}
