/*
 * Takes an event through one fixed sequence: stamp it, hand it to the dispatcher, pass it to
 * Firebase, dispose it. Both deliveries read the ids that the stamping assigns, so it comes first.
 * A missing dispatcher or missing Firebase skips only that delivery. Firebase failures are logged
 * here, while an exception from the dispatcher reaches the caller after the event is disposed.
 */
using Engine.Device;

namespace Foundation;

/// <summary>Adds the common fields to an event and sends it.</summary>
public sealed partial class AnalyticsManager
{
    static readonly TimeSpan s_sessionTimeout = TimeSpan.FromMinutes(30);

    /// <summary>
    /// Shared by all sends and refilled for each event, so its contents are valid only during one
    /// LogEvent call.
    /// </summary>
    readonly List<KeyValuePair<string, string>> m_thirdPartyParamsBuffer = new(32);

    /// <summary>The event must not be used afterwards, unless <see cref="AnalyticsEvent.DisposeOnSend"/> is off.</summary>
    public void EnqueueEvent(AnalyticsEvent? evt)
    {
        if (evt == null)
        {
            Log.Exception(new ArgumentNullException(nameof(evt), "AnalyticsManager: EnqueueEvent called with null event"));
            return;
        }

        try
        {
            if (evt.LogSent) Log.Message("[AnalyticsManager] " + evt.event_name);
            // Must precede Dispatch to be among the written parameters; the bool is stored as the
            // number 1.
            if (m_adminModeEnabled) evt.AddParameter(new("admin_mode_enabled", true));
            evt.UpdateTimestamps();
            Dispatcher?.Dispatch(evt);
            SendToThirdParties(evt);
        }
        finally
        {
            // Runs even when a delivery throws. With DisposeOnSend on, it clears the parameters
            // and makes a later WriteTo log an error instead of writing.
            evt.Dispose();
        }
    }

    static void ConfigureThirdParties()
    {
        if (OutsideServices.Firebase is not { } firebase) return;
        try
        {
            firebase.Analytics.SetCollectionEnabled(true);
            firebase.Analytics.SetSessionTimeout(s_sessionTimeout);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "AnalyticsManager: Failed to initialize Firebase Analytics values", exception));
        }
    }

    void SendToThirdParties(AnalyticsEvent evt)
    {
        // An event that opts out, or has a null third-party name, leaves only its name in the
        // crash reporter's log.
        if (!evt.SendToThirdParty || evt.ThirdPartyEventName is not { } name)
        {
            Platform.CrashReporter.Log(evt.event_name);
            return;
        }

        if (OutsideServices.Firebase is not { } firebase) return;
        try
        {
            m_thirdPartyParamsBuffer.Clear();
            evt.GetThirdPartyParams(m_thirdPartyParamsBuffer);
            AddThirdPartyIds(evt);
            firebase.Analytics.LogEvent(name, m_thirdPartyParamsBuffer);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "AnalyticsManager: Failed to send event to Firebase: " + evt.event_name, exception));
        }
    }

    void AddThirdPartyIds(AnalyticsEvent evt)
    {
        var (appSetId, appSetScope) = CommonAnalyticsValues.AppSet;
        Add("talven_session_id", evt.session_id);
        Add("talven_event_id", evt.event_id);
        Add("talven_id", evt.device_id);
        Add("vendor_id", CommonAnalyticsValues.VendorId);
        Add("game_id", CommonAnalyticsValues.GameId);
        Add("device_id", CommonAnalyticsValues.DeviceId);
        // A missing value is left out here, whereas the event's own parameters keep the key with a
        // JSON null.
        if (!string.IsNullOrEmpty(appSetId)) Add("app_set_id", appSetId);
        if (!string.IsNullOrEmpty(appSetScope)) Add("app_set_scope", appSetScope);

        void Add(string key, string value) => m_thirdPartyParamsBuffer.Add(new(key, value));
    }
}
