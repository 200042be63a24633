/*
 * Builds the opening event of a view from lists that SocialLoginAnalytics has already serialized
 * to JSON strings.
 */
namespace DorvoBrumo.Social;

/// <summary>The list of providers has been opened.</summary>
public sealed class SocialLoginViewOpenAnalyticsEvent : AnalyticsEvent
{
    public SocialLoginViewOpenAnalyticsEvent(
        string viewId, string shownJson, string signedInJson, string linkedJson, bool ownAccount)
    {
        AddParameter(new("view_id", viewId));
        AddParameter(new("shown_json", shownJson));
        // Providers signed in now, as opposed to linked_json, which holds those for which IsLinked
        // is true.
        AddParameter(new("signed_in_json", signedInJson));
        AddParameter(new("linked_json", linkedJson));
        AddParameter(new("own_account", ownAccount));
    }

    public override string event_name => "social_login_view_open";
}
