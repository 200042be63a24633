using Engine.Loop;

namespace Foundation;

/// <summary>The fields that all analytics events share: player, session and device.</summary>
public static partial class CommonAnalyticsValues
{
    /// <summary>
    /// The settings that events may defer. A text that comes from outside must not be able to fetch any others.
    /// </summary>
    static readonly string[] s_deferredKeys = ["firebase_user_id", "app_tracking_permission"];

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
    public static string Deferred(string key) => $"defer%{key}%enddefer";

    /// <summary>The setting's value; one that has none yet is deferred.</summary>
    public static string GetConfigOrPlaceholder(string key)
    {
        try
        {
            if (Config.TryGet(key, out string? value) && value != null) return value;
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "Analytics value: Failed to get config value for key: " + key, exception));
        }
        return Deferred(key);
    }

    /// <summary>The present value of a deferred setting; any other text as it is.</summary>
    internal static string Resolve(string text)
    {
        if (!text.StartsWith("defer%", StringComparison.Ordinal)) return text;
        string? key = Array.Find(s_deferredKeys, key => text == Deferred(key));
        return key == null ? text : Config.Get(key, "not_set");
    }

    static void Reset()
    {
        s_talvenId = null;
        BeginFirstSession();
        ForgetDevice();
    }
}
