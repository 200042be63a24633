using System.Text.Json;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Constants;

namespace Core.News;

/// <summary>Reads the commands among the news.</summary>
public static class PushCommandRules
{
    public static bool IsPushCommand(NewsItemDto record) => record.Topic == "push_command";

    public static bool CanRun(string commandType) => commandType == PlayerCommandTypes.SendBugReport;

    public static string RemoteBugReportMessage(string? payload) =>
        "[!] Remote bug report" + (string.IsNullOrWhiteSpace(payload) ? "" : " | " + payload.Trim());

    /// <exception cref="FormatException">The record's data is no command.</exception>
    public static PushCommand Parse(NewsItemDto record)
    {
        if (string.IsNullOrWhiteSpace(record.Data)) throw Fault("has no data");
        JsonElement body;
        try { body = JsonElement.Parse(record.Data); }
        catch (JsonException e) { throw Fault("data could not be read", e); }

        if (body.ValueKind != JsonValueKind.Object) throw Fault("data is not an object");
        if (!body.TryGetProperty("command_type", out var type) || type.ValueKind != JsonValueKind.String || type.ValueEquals(""))
            throw Fault("has no command_type");
        body.TryGetProperty("payload", out var payload);
        return new PushCommand(record.Id, type.ToString(), TextOf(payload), record.ExpiresAtEpochSeconds);

        FormatException Fault(string what, Exception? cause = null) => new($"push_command {record.Id} {what}.", cause);
    }

    static string TextOf(JsonElement payload) =>
        payload.ValueKind is JsonValueKind.Undefined or JsonValueKind.Null or JsonValueKind.String
        ? payload.ToString()
        : JsonSerializer.Serialize(payload, new JsonSerializerOptions { WriteIndented = true });
}
