using Engine.Loop;

namespace Foundation;

/// <summary>What all analytics events share: who plays, which session this is, and on what machine.</summary>
public static partial class CommonAnalyticsValues
{
    const string DEFERRED_START = "defer%";
    const string DEFERRED_END = "%enddefer";

    static readonly Dictionary<string, string> s_deferredKeys = [];

    static string? s_talvenId;

    static CommonAnalyticsValues()
    {
        Reset();
        FreshStart.Add(Reset);
    }

    /// <summary>The player's analytics id. It is known once <see cref="AnalyticsManager"/> has been created.</summary>
    public static string TalvenId
    {
        get => s_talvenId ?? throw new InvalidOperationException("TalvenId is not set yet.");
        set
        {
            if (string.IsNullOrWhiteSpace(value)) throw new ArgumentException("TalvenId cannot be null or empty.", nameof(value));
            if (s_talvenId != null) throw new InvalidOperationException("TalvenId is already set.");
            s_talvenId = value;
        }
    }

    public static bool HasTalvenId => s_talvenId != null;

    public static void ResetTalvenId() => s_talvenId = null;

    /// <summary>Stands in an event for a setting whose value is looked up only when the event is written.</summary>
    public static string Deferred(string key)
    {
        if (!s_deferredKeys.TryGetValue(key, out string? placeholder))
            s_deferredKeys.Add(key, placeholder = DEFERRED_START + key + DEFERRED_END);
        return placeholder;
    }

    static void Reset()
    {
        s_talvenId = null;
        BeginFirstSession();
        ForgetDevice();
    }
}
