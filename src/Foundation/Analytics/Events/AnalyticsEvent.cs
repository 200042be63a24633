using System.Text.Json;

namespace Foundation;

/// <summary>
/// Something that happened in the game, as it is reported through <see cref="TalvenAnalytics.SendEvent"/>. A derived class
/// gives the event its name and adds parameters: in its constructor, or at the moment of writing in an override of
/// <see cref="WriteTo"/> or <see cref="WriteParametersTo"/>. Members are named after the keys that they are written under.
/// </summary>
public abstract class AnalyticsEvent : IDisposable
{
    /// <summary>The nested objects in which the families of events keep what is their own.</summary>
    public const string LiveOpsParametersObject = "liveops_parameters";
    public const string CustomParametersObject = "custom_parameters";

    readonly List<EventParameter> m_parameters = [];
    OrderedDictionary<string, List<EventParameter>>? m_nested;
    BalanceSnapshot? m_frozenBalances;
    bool m_isValid = true;

    /// <summary>Derived fields have their defaults by now; derived constructors run afterwards.</summary>
    protected AnalyticsEvent() => InitializeFixedParameters();

    public abstract string event_name { get; }

    /// <summary>The name under which third-party analytics services get the event.</summary>
    public virtual string? ThirdPartyEventName => event_name;

    /// <summary>Third-party analytics services get the event, too.</summary>
    public virtual bool SendToThirdParty => true;

    public virtual bool HighPriority => false;

    /// <summary>The event's name appears in the log when it is sent.</summary>
    public virtual bool LogSent => true;

    /// <summary>The channel of the event's class in the queue of Android's own uploader; -1 for none in particular.</summary>
    public virtual int AndroidDispatchChannel => -1;

    /// <summary>False keeps the event usable after it has been sent.</summary>
    public bool DisposeOnSend { get; set; } = true;

    /// <summary>The event is written as a sample: what it would read from the device has fixed values instead.</summary>
    public bool MetaWrite { get; private set; }

    public string? local_event_id { get; private set; }

    public string event_id { get; private set; } = TalvenAnalytics.NULL_STR;

    public string session_id { get; private set; } = TalvenAnalytics.NULL_STR;

    /// <summary>The player's analytics id, not that of the device; written as "talven_id".</summary>
    public string device_id { get; private set; } = TalvenAnalytics.NULL_STR;

    /// <summary>UTC, in Unix milliseconds.</summary>
    public long timestamp { get; private set; }

    public long local_timestamp { get; private set; }

    public string date { get; private set; } = TalvenAnalytics.NULL_DATE;

    /// <summary>The event that was stamped before this one.</summary>
    public string prev_event_id { get; private set; } = TalvenAnalytics.NULL_STR;

    public long prev_timestamp { get; private set; }

    /// <summary>What was added so far; some events add more when they are written.</summary>
    public IReadOnlyList<EventParameter> Parameters => m_parameters;

    public void AddParameter(EventParameter parameter) => m_parameters.Add(parameter);

    public void AddNestedParameter(string objectName, EventParameter parameter) =>
        GetOrCreateNestedList(objectName).Add(parameter);

    /// <summary>The nested object is written even if it stays empty.</summary>
    public void EnsureNestedObject(string objectName) => GetOrCreateNestedList(objectName);

    public bool HasNestedObject(string objectName) => m_nested != null && m_nested.ContainsKey(objectName);

    public List<EventParameter> GetOrCreateNestedList(string objectName)
    {
        m_nested ??= [];
        if (!m_nested.TryGetValue(objectName, out var parameters)) m_nested.Add(objectName, parameters = []);
        return parameters;
    }

    /// <summary>Reports the balances of this moment, however much later the event is written.</summary>
    public void FreezeBalances() => m_frozenBalances = AnalyticsBalanceFields.Read();

    /// <summary>Assigns the event's timestamp and ids; called once, when it is sent.</summary>
    public void UpdateTimestamps()
    {
        device_id = CommonAnalyticsValues.TalvenId;
        session_id = CommonAnalyticsValues.SessionId;
        prev_event_id = CommonAnalyticsValues.PrevEventId;
        prev_timestamp = CommonAnalyticsValues.PrevTimestamp;
        (local_event_id, event_id) = CommonAnalyticsValues.TakeEventIds();
        timestamp = CommonAnalyticsValues.TakeTimestamp();
        local_timestamp = CommonAnalyticsValues.LocalTimestamp;
        date = CommonAnalyticsValues.Date;
    }

    public virtual void PrepareForMetaWrite() => MetaWrite = true;

    /// <summary>Name and text pairs for the third-party analytics services.</summary>
    public virtual void GetThirdPartyParams(List<KeyValuePair<string, string>> parameters) { }

    public virtual void Dispose()
    {
        if (!DisposeOnSend) return;
        m_isValid = false;
        m_parameters.Clear();
        m_nested = null;
    }

    /// <summary>
    /// Sets the fields that every event begins with. For events created before analytics has started, the ids are filled in
    /// later.
    /// </summary>
    protected virtual void InitializeFixedParameters()
    {
        if (CommonAnalyticsValues.HasTalvenId)
        {
            device_id = CommonAnalyticsValues.TalvenId;
            session_id = CommonAnalyticsValues.SessionId;
        }

        var (appSetId, appSetScope) = CommonAnalyticsValues.AppSet;
        AddParameter(new("vendor_id", CommonAnalyticsValues.VendorId));
        AddParameter(new("game_id", CommonAnalyticsValues.GameId));
        AddParameter(new("sandbox", ApplicationUtility.IsSandbox));
        AddParameter(new("current_level", PlayerLevel.Value));
        AddParameter(new("device_id", CommonAnalyticsValues.DeviceId));
        AddParameter(EventParameter.NullableString("app_set_id", appSetId));
        AddParameter(EventParameter.NullableString("app_set_scope", appSetScope));
    }

    /// <summary>
    /// Writes the event into the open JSON object. An override adds its parameters and then calls the base; each event is
    /// written once.
    /// </summary>
    public virtual void WriteTo(Utf8JsonWriter writer)
    {
        if (!m_isValid)
        {
            Log.Exception(new ObjectDisposedException(event_name, $"AnalyticsEvent {event_name} is not valid."));
            return;
        }

        writer.WriteKeyValue("event_name", event_name);
        writer.WriteKeyValue("event_id", event_id);
        writer.WriteKeyValue("session_id", session_id);
        writer.WriteKeyValue("app_version", CommonAnalyticsValues.AppVersion);
        WriteUserId(writer);
        writer.WriteKeyValue("platform", CommonAnalyticsValues.Platform);
        writer.WriteKeyValue("talven_id", device_id);
        writer.WriteKeyValue("event_date", date);
        writer.WriteKeyValue("event_time", timestamp);
        writer.WriteKeyValue("local_time", local_timestamp);
        AnalyticsBalanceFields.WriteTo(writer, m_frozenBalances ?? AnalyticsBalanceFields.Read());

        AddParameter(new("is_editor", CommonAnalyticsValues.IsEditor));
        writer.WriteStartObject("parameters");
        WriteParametersTo(writer);
        writer.WriteEndObject();
        WriteAdditionalParametersTo(writer);
    }

    /// <summary>An override may add parameters, write those of the base, and then write more by itself.</summary>
    protected virtual void WriteParametersTo(Utf8JsonWriter writer)
    {
        WriteCommonParametersTo(writer);
        WriteNestedParametersTo(writer);
    }

    /// <summary>Override to write members next to "parameters".</summary>
    protected virtual void WriteAdditionalParametersTo(Utf8JsonWriter writer) { }

    protected void WriteCommonParametersTo(Utf8JsonWriter writer) => writer.WriteParameters(m_parameters);

    protected void WriteNestedParametersTo(Utf8JsonWriter writer)
    {
        if (m_nested == null) return;
        foreach (var (name, parameters) in m_nested)
        {
            writer.WriteStartObject(name);
            writer.WriteParameters(parameters);
            writer.WriteEndObject();
        }
    }

    static void WriteUserId(Utf8JsonWriter writer)
    {
        string userId = Config.Get("firebase_user_id", "");
        if (string.IsNullOrWhiteSpace(userId)) writer.WriteNull("user_id");
        else writer.WriteString("user_id", userId);
    }
}
