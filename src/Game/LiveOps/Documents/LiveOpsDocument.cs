using System.Text.Json;
using System.Text.Json.Nodes;

namespace Core.LiveOps;

/// <summary>
/// The JSON document that configures one feature. It is parsed again only when the text of its setting has changed.
/// </summary>
public sealed class LiveOpsDocument<T>(string key, string logTag) where T : class
{
    string? m_raw;
    T? m_doc;

    public string Key => key;

    public string LogTag => logTag;

    /// <inheritdoc cref="PackedJson"/>
    public bool MayBePacked { get; init; }

    /// <summary>A value of the wrong kind costs only its member, not the document.</summary>
    public bool SkipsBadValues { get; init; }

    /// <summary>Cached while the text is unchanged; null if there is no text or it can't be parsed.</summary>
    public T? Doc
    {
        get
        {
            string raw = Config.Get(key, "") ?? "";
            if (raw != m_raw)
            {
                (m_raw, m_doc) = (raw, Parse(raw));
                LiveOpsDocuments.NoteChange();
            }

            return m_doc;
        }
    }

    public static T? ParseLenient(string json) => LenientJson.Read<T>(json);

    public void ClearCache() => (m_raw, m_doc) = (null, null);

    public T? Parse(string? raw)
    {
        if (string.IsNullOrWhiteSpace(raw)) return null;
        try
        {
            string json = MayBePacked ? PackedJson.Decode(raw, logTag) : raw;
            if (SkipsBadValues) json = KeepWhatFits(json);
            var document = ParseLenient(json);
            if (LenientJson.FindUnknown<T>(json) is { } path) Log.Warning($"{logTag} {key}: this version doesn't know {path}.");
            return document;
        }
        catch (Exception exception) // a JsonException for most mistakes, but not for a member that is there twice
        {
            Log.Warning($"{logTag} Failed to parse {key}: {exception.Message}");
            return null;
        }
    }

    string KeepWhatFits(string json)
    {
        while (true)
        {
            try
            {
                ParseLenient(json);
                return json;
            }
            catch (JsonException exception) when (exception.Path is { Length: > 1 } path)
            {
                json = Without(path, json);
                Log.Warning($"{logTag} {key}: skipped '{path}': {exception.Message}");
            }
        }
    }

    /// <param name="path">Such as "$.offers[1].min_level".</param>
    static string Without(string path, string json)
    {
        var root = JsonNode.Parse(
            json, documentOptions: new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip })!;
        var node = root;
        string[] steps = path.Split(['$', '.', '[', ']'], StringSplitOptions.RemoveEmptyEntries);
        foreach (string step in steps[..^1]) node = node is JsonArray list ? list[int.Parse(step)]! : node[step]!;
        if (node is JsonArray items) items.RemoveAt(int.Parse(steps[^1]));
        else node.AsObject().Remove(steps[^1]);
        return root.ToJsonString();
    }
}

/// <summary>Counts the changes of all documents, so that features notice them without comparing settings.</summary>
public static class LiveOpsDocuments
{
    public static int Version { get; private set; }

    internal static void NoteChange() => Version++;
}
