namespace Foundation;

/// <summary>The single entry point for analytics: every event of the game is sent here, from its first moment on.</summary>
public static class TalvenAnalytics
{
    /// <summary>The markers written for missing values; no field is ever omitted.</summary>
    public const string NULL_STR = "_null_";
    public const int NULL_INT = -999;
    public const float NULL_FLOAT = -999;
    public const string NULL_DATE = "2022-01-01";

    /// <summary>A program that runs without the analytics service must not collect events for ever.</summary>
    const int MostHeldEvents = 1000;

    static readonly List<(object Owner, Action<AnalyticsEvent> Action)> s_beforeSendEventListeners = [];

    /// <summary>Sent before analytics could take them; they go out in their order as soon as it can.</summary>
    static readonly List<AnalyticsEvent> s_heldEvents = [];

    public static bool IsAnalyticsNull(string? text) => string.IsNullOrEmpty(text) || text == NULL_STR;

    /// <summary>
    /// Never throws. The event must not be used afterwards, unless <see cref="AnalyticsEvent.DisposeOnSend"/> is off.
    /// </summary>
    public static void SendEvent(AnalyticsEvent? evt)
    {
        if (evt == null) return;
        if (!AnalyticsManager.IsFullyReady)
        {
            if (s_heldEvents.Count < MostHeldEvents) s_heldEvents.Add(evt);
            return;
        }

        InvokeBeforeSendEvent(evt);
        try { AnalyticsManager.Instance.EnqueueEvent(evt); }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("Error sending analytics event", exception));
        }
    }

    /// <summary>Called for every event just before it is stamped and written. The owner is named when the action fails.</summary>
    public static void AddOnBeforeSendEventListener(object owner, Action<AnalyticsEvent> action) =>
        s_beforeSendEventListeners.Add((owner, action));

    public static void InvokeBeforeSendEvent(AnalyticsEvent evt)
    {
        // A listener may add another one.
        for (int i = 0; i < s_beforeSendEventListeners.Count; i++)
        {
            var (owner, action) = s_beforeSendEventListeners[i];
            try { action(evt); }
            catch (Exception exception)
            {
                Log.Exception(new InvalidOperationException($"Error invoking before send event listener ({owner})", exception));
            }
        }
    }

    internal static void SendHeldEvents()
    {
        AnalyticsEvent[] events = [.. s_heldEvents];
        s_heldEvents.Clear();
        foreach (var evt in events) SendEvent(evt);
    }
}
