/*
 * Builds the closing event of a view, which shares its view_id with the opening event and with the
 * taps made in between.
 */
namespace DorvoBrumo.Social;

/// <summary>The list of providers has been left.</summary>
public sealed class SocialLoginViewCloseAnalyticsEvent : AnalyticsEvent
{
    public SocialLoginViewCloseAnalyticsEvent(
        string viewId, string closeMethod, int attempts, long durationMs, string signedInJson)
    {
        AddParameter(new("view_id", viewId));
        AddParameter(new("close_method", closeMethod));
        // Counts only the taps that requested something.
        AddParameter(new("attempts", attempts));
        AddParameter(new("duration_ms", durationMs));
        AddParameter(new("signed_in_json", signedInJson));
    }

    public override string event_name => "social_login_view_close";
}
