namespace DorvoBrumo.Referrals.Analytics;

/// <summary>Base of the reports on invitations, in which a blank text counts as missing.</summary>
public abstract class ReferralAnalyticsEvent : AnalyticsEvent
{
    protected static string? OwnTalvenId => CommonAnalyticsValues.HasTalvenId ? CommonAnalyticsValues.TalvenId : null;

    protected void Add(string name, string? value) =>
        AddParameter(new(name, string.IsNullOrWhiteSpace(value) ? TalvenAnalytics.NULL_STR : value));

    protected void Add(string name, long value) => AddParameter(new(name, value));

    protected void Add(string name, bool value) => AddParameter(new(name, value));
}
