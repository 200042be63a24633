using System.Text.Json;
using System.Text.Json.Nodes;

namespace Core.News;

/// <summary>The ids of the handled news items, each with its expiry in Unix seconds, or 0.</summary>
public sealed class NewsClaimLedger
{
    const long KeptAfterExpirySeconds = 86_400;

    readonly Dictionary<string, long> m_expiries = [];

    /// <summary>An unreadable ledger must not be overwritten: the items in it would be handled again.</summary>
    public bool IsReadable { get; private init; } = true;

    /// <summary>Reads an object of ids and expiries, or an array of ids.</summary>
    public static NewsClaimLedger Parse(string? text, Action<Exception>? onError = null)
    {
        var ledger = new NewsClaimLedger();
        if (string.IsNullOrWhiteSpace(text)) return ledger;
        try
        {
            using var document = JsonDocument.Parse(text);
            ledger.Read(document.RootElement);
            return ledger;
        }
        catch (Exception e) when (e is JsonException or FormatException)
        {
            onError?.Invoke(e);
            return new NewsClaimLedger { IsReadable = false };
        }
    }

    public bool Contains(string id) => m_expiries.ContainsKey(id);

    public void Add(string? id, long expiresAtEpochSeconds)
    {
        if (!string.IsNullOrEmpty(id)) m_expiries[id] = Math.Max(expiresAtEpochSeconds, 0);
    }

    /// <summary>Forgets what expired more than a day ago and has left the feed.</summary>
    /// <returns>How many.</returns>
    public int Prune(long nowEpochSeconds, IReadOnlySet<string> liveIds) => m_expiries
        .Where(entry => entry.Value > 0 && entry.Value < nowEpochSeconds - KeptAfterExpirySeconds && !liveIds.Contains(entry.Key))
        .ToList().Count(entry => m_expiries.Remove(entry.Key));

    public string Serialize() =>
        new JsonObject(m_expiries.Select(static entry => KeyValuePair.Create(entry.Key, (JsonNode?)entry.Value))).ToJsonString();

    void Read(JsonElement root)
    {
        if (root.ValueKind == JsonValueKind.Object)
        {
            foreach (var member in root.EnumerateObject())
                Add(member.Name,
                    member.Value.ValueKind == JsonValueKind.Number ? long.CreateSaturating(member.Value.GetDouble()) : 0);
        }
        else if (root.ValueKind == JsonValueKind.Array)
        {
            foreach (var id in root.EnumerateArray().Where(static id => id.ValueKind == JsonValueKind.String))
                Add(id.GetString(), 0);
        }
        else
        {
            throw new FormatException($"The ledger is a {root.ValueKind}, not an object.");
        }
    }
}
