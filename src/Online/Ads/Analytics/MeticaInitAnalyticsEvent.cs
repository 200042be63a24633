namespace DorvoBrumo.Ads;

/// <summary>The ad floor SDK has started, or was given up for this run.</summary>
public sealed class MeticaInitAnalyticsEvent : AdAnalyticsEvent
{
    public MeticaInitAnalyticsEvent(string status, string? userGroup, bool forcedHoldout, string? meticaUserId, string? sdkVersion)
    {
        AddShared("status", status);
        AddShared("user_group", userGroup);
        AddShared("forced_holdout", forcedHoldout);
        AddText("metica_user_id", meticaUserId);
        AddShared("sdk_version", sdkVersion);
    }

    public override string event_name => "metica_init";
}
