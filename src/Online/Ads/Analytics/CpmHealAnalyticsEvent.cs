/*
 * Reports a self-repair of the loading engine at lower priority than the other ad events.
 */
namespace DorvoBrumo.Ads;

/// <summary>The loading engine had to repair its own state.</summary>
public sealed class CpmHealAnalyticsEvent : AdAnalyticsEvent
{
    public CpmHealAnalyticsEvent(string kind, string? detail, bool reachable)
    {
        AddText("kind", kind.ToLowerInvariant());
        // Details are free text, so only the first 160 characters are kept.
        AddText("detail", AdText.Cut(detail, 160));
        AddParameter(new("reachable", reachable));
    }

    public override string event_name => "cpm_heal";

    public override bool HighPriority => false;
}
