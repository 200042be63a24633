/*
 * Reports a deep link with the SDK's raw answer next to the invitation values extracted from it,
 * which may be blank if the link was no invitation.
 */
namespace AppsFlyerSupport;

/// <summary>A link has opened the game, be it an invitation or not.</summary>
public sealed class AFDeepLinkAnalyticsEvent(DeepLinkResult result, AppsFlyerInviteReferral referral) : AttributionAnalyticsEvent
{
    public override string event_name => "af_deep_link";

    protected override void AddParameters()
    {
        AddText("status", result.Status);
        AddText("error", result.Error);
        AddText("data", result.RawText);
        AddText("invite_referrer_id", referral.ReferrerId);
        AddText("referral_id", referral.AppsflyerShortLinkId);
        AddText("inviter_talven_id", referral.InviterTalvenId);
        AddText("deep_link_value", referral.DeepLinkValue);
        AddText("invite_source", referral.Source);
        // A meta write gets true as its sample value, whatever the referral says.
        AddParameter(new("is_deferred", MetaWrite || referral.IsDeferred));
    }
}
