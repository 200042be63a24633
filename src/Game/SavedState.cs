using System.Text.Json;

namespace Core;

/// <summary>
/// A record that is kept as JSON in one setting, and read when it is first asked for. A damaged one gives a warning and a new record.
/// Call <see cref="Load"/> after the save was replaced.
/// </summary>
public sealed class SavedState<T>(string key, string logTag, uint flags = ConfigFlags.Synced) where T : class, new()
{
    public T Value
    {
        get
        {
            if (field == null) Load();
            return field!;
        }
        set;
    }

    public void Load()
    {
        string? json = Config.Get(key, "");
        try { Value = (string.IsNullOrEmpty(json) ? null : LenientJson.Read<T>(json)) ?? new T(); }
        catch (JsonException exception)
        {
            Log.Warning($"{logTag} Failed to load state, starting fresh: {exception.Message}");
            Value = new T();
        }
    }

    public void Save()
    {
        try
        {
            Config.Set(key, LenientJson.Write(Value), flags);
            GlobalSave.SaveToDisk();
        }
        catch (Exception exception) { Log.Warning($"{logTag} Failed to save state: {exception.Message}"); }
    }
}
