using System.Text.Json;

namespace Foundation;

public abstract partial class AnalyticsEvent
{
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
