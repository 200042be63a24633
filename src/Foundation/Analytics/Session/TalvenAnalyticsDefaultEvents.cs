using Engine.Loop;

namespace Foundation;

/// <summary>The events that are sent automatically: a session's start, and opening the game after a long absence.</summary>
public static class TalvenAnalyticsDefaultEvents
{
    static TalvenAnalyticsDefaultEvents() => FreshStart.Add(static () => OnSessionReset = null);

    /// <summary>A new session begins within the running game.</summary>
    public static event Action? OnSessionReset;

    public static void Initialize(bool isFirstSession) =>
        TalvenAnalytics.SendEvent(new SessionStartAnalyticsEvent(previousSessionId: null, isFirstSession));

    /// <summary>Called after a long absence or an account switch.</summary>
    public static void OnAnalyticsSessionReset()
    {
        string previousId = CommonAnalyticsValues.SessionId;
        CommonAnalyticsValues.ResetSession();
        try { OnSessionReset?.Invoke(); }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("OnSessionReset callback failed", exception));
        }

        TalvenAnalytics.SendEvent(new SessionStartAnalyticsEvent(previousId, isFirstSession: false));
        TalvenAnalytics.SendEvent(new AppOpenAnalyticsEvent());
    }
}
