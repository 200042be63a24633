using System.Buffers;
using System.Globalization;
using System.Text;
using System.Text.Json;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Save;

/// <summary>
/// One layer of the cloud save, among the values of the game's save on the disk. Each value of the layer is one there, so that a
/// change costs the same however much the layer holds.
/// </summary>
sealed class StoredLayer
{
    /// <summary>All layers begin with it, whosever they are.</summary>
    public const string Prefix = GlobalSave.PrivatePrefix + "cloud_";

    /// <summary>Alone it stands for a deleted value, and before JSON for any value that isn't a text.</summary>
    const char Mark = '\\';

    /// <summary>Also the key of what else there is to know of the layer: no value has an empty name, nor one with a dot.</summary>
    readonly string m_prefix;

    /// <param name="owner">Null for the layer in use; else the account that it was set aside for.</param>
    public StoredLayer(string name, string? owner = null) => m_prefix = owner == null ? $"{Prefix}{name}." : $"{Prefix}{name}@{owner}.";

    public PlayerSave? ReadSave()
    {
        if (ReadHead() is not { } head) return null;
        return new PlayerSave(head.Timestamp, head.Version, ReadValues([])) { UpdateRequired = head.Note.Length > 0 };
    }

    public PlayerSaveUpdate? ReadUpdate()
    {
        if (ReadHead() is not { } head) return null;
        var deletedKeys = new List<string>();
        return new PlayerSaveUpdate
        {
            PrevTimestamp = head.Timestamp,
            Version = head.Version,
            UpdateId = head.Note,
            Data = ReadValues(deletedKeys),
            DeletedKeys = deletedKeys,
        };
    }

    public void Write(PlayerSave save)
    {
        WriteHead(save.Timestamp, save.Version, save.UpdateRequired ? "update" : "");
        WriteValues(save.Data, []);
    }

    public void Write(PlayerSaveUpdate? update)
    {
        if (update == null) GlobalSave.DeleteKey(m_prefix);
        else WriteHead(update);
        WriteValues(update?.Data ?? [], update?.DeletedKeys ?? []);
    }

    /// <summary>Writes what one change has done to the layer.</summary>
    public void WriteChange(PlayerSaveUpdate update, string key)
    {
        WriteHead(update);
        GlobalSave.WriteString(m_prefix + key, update.Data.TryGetValue(key, out object? value) ? ToText(value) : $"{Mark}");
    }

    public void Clear() => Write((PlayerSaveUpdate?)null);

    static string ToText(object? value)
    {
        if (value is string text && !text.StartsWith(Mark)) return text;
        var buffer = new ArrayBufferWriter<byte>();
        using (var writer = new Utf8JsonWriter(buffer)) OpenValueJsonConverter.WritePlain(writer, value);
        return Mark + Encoding.UTF8.GetString(buffer.WrittenSpan);
    }

    static object? ToValue(string text) =>
        text.StartsWith(Mark) ? OpenValueJsonConverter.ToPlain(JsonElement.Parse(text.AsSpan(1))) : text;

    void WriteHead(PlayerSaveUpdate update) => WriteHead(update.PrevTimestamp, update.Version, update.UpdateId);

    /// <summary>In ticks, since the server's save would look newer than a shortened time.</summary>
    void WriteHead(DateTime timestamp, int version, string note)
    {
        string head = string.Create(CultureInfo.InvariantCulture, $"{timestamp.Ticks} {version} {note}");
        if (GlobalSave.ReadString(m_prefix) != head) GlobalSave.WriteString(m_prefix, head);
    }

    (DateTime Timestamp, int Version, string Note)? ReadHead()
    {
        return GlobalSave.ReadString(m_prefix)?.Split(' ') is [var ticksText, var versionText, var note]
            && long.TryParse(ticksText, CultureInfo.InvariantCulture, out long ticks) && ticks <= DateTime.MaxValue.Ticks
            && int.TryParse(versionText, CultureInfo.InvariantCulture, out int version)
                ? (new DateTime(ticks, DateTimeKind.Utc), version, note)
                : null;
    }

    Dictionary<string, object?> ReadValues(List<string> deletedKeys)
    {
        var values = new Dictionary<string, object?>();
        foreach (string key in Keys())
        {
            string text = GlobalSave.ReadString(m_prefix + key)!;
            if (text is [Mark]) deletedKeys.Add(key);
            else PlayerSaveLog.Guard($"The stored value of {key} is damaged.", () => values[key] = ToValue(text));
        }

        return values;
    }

    void WriteValues(Dictionary<string, object?> values, List<string> deletedKeys)
    {
        foreach (string key in Keys())
        {
            if (!values.ContainsKey(key) && !deletedKeys.Contains(key)) GlobalSave.DeleteKey(m_prefix + key);
        }

        foreach (var (key, value) in values) GlobalSave.WriteString(m_prefix + key, ToText(value));
        foreach (string key in deletedKeys) GlobalSave.WriteString(m_prefix + key, $"{Mark}");
    }

    List<string> Keys()
    {
        var keys = new List<string>();
        GlobalSave.GetKeys(keys);
        return [.. keys.Where(key => key.Length > m_prefix.Length && key.StartsWith(m_prefix, StringComparison.Ordinal))
            .Select(key => key[m_prefix.Length..])];
    }
}
