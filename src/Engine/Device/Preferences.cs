using System.Globalization;
using System.Text.Json;
using Engine.Content;
using Engine.Logging;
using Engine.Loop;

namespace Engine.Device;

/// <summary>
/// A key-value store for flags and counters, in one file of the data folder, which a worker thread writes. Changes reach the disk
/// within a second, at the program's end, or at once with <see cref="Save"/>. Main thread only, but for the save at the end, which
/// another thread makes if that one is stuck.
/// </summary>
public static class Preferences
{
    const double SaveInterval = 1;

    /// <summary>Held by whoever changes the values or reads all of them.</summary>
    static readonly Lock s_lock = new();

    static Dictionary<string, string> s_values = [];
    static string? s_path;

    /// <summary>The worker sets it again when a write has failed.</summary>
    static volatile bool s_isDirty;

    /// <summary>The newest content, until a write takes it.</summary>
    static byte[]? s_unwritten;

    /// <summary>Ends with the last write that was asked for.</summary>
    static Task s_writing = Task.CompletedTask;

    static double s_nextSave;

    /// <summary>It is tried every second, but told once.</summary>
    static bool s_hasFailed;

    /// <summary>Reads the file and keeps it up to date from now on. Until then values live in memory only.</summary>
    /// <exception cref="IOException">It can't be read, and nothing may replace it.</exception>
    public static void Open(string path)
    {
        FinishWriting();
        s_path = path;
        s_values = File.Exists(path) ? Read(path) : [];
        s_isDirty = false;
        FrameLoop.Remove(FrameStep.FrameEnd, SaveWhenDue);
        FrameLoop.Add(FrameStep.FrameEnd, 0, SaveWhenDue);
        App.Quitting -= SaveAndWait;
        App.Quitting += SaveAndWait;
    }

    public static bool Has(string key) => s_values.ContainsKey(key);

    public static string GetText(string key, string missing = "") => s_values.GetValueOrDefault(key, missing);

    public static int GetInt(string key, int missing = 0) =>
        s_values.TryGetValue(key, out string? text)
        && int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int value)
            ? value
            : missing;

    public static float GetFloat(string key, float missing = 0) =>
        s_values.TryGetValue(key, out string? text)
        && float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float value)
            ? value
            : missing;

    public static void SetText(string key, string value)
    {
        if (s_values.TryGetValue(key, out string? old) && old == value) return;
        lock (s_lock) s_values[key] = value;
        s_isDirty = true;
    }

    public static void SetInt(string key, int value) => SetText(key, value.ToString(CultureInfo.InvariantCulture));

    public static void SetFloat(string key, float value) => SetText(key, value.ToString("R", CultureInfo.InvariantCulture));

    public static void Delete(string key)
    {
        lock (s_lock) s_isDirty |= s_values.Remove(key);
    }

    public static void DeleteAll()
    {
        s_isDirty |= s_values.Count > 0;
        lock (s_lock) s_values.Clear();
    }

    /// <summary>Requests a write and returns at once.</summary>
    public static void Save()
    {
        lock (s_lock)
        {
            if (!s_isDirty || s_path is not { } path) return;
            s_isDirty = false;
            s_unwritten = TextMap.ToJson(s_values).ToArray();
            s_writing = s_writing.ContinueWith(_ => WriteNewest(path), TaskScheduler.Default);
        }
    }

    /// <summary>For what must be on the disk before something else is.</summary>
    public static Task SaveAsync()
    {
        Save();
        return s_writing;
    }

    /// <summary>Waits until what <see cref="Save"/> was asked for is on the disk. For any thread.</summary>
    public static void FinishWriting() => Volatile.Read(ref s_writing).Wait();

    internal static void Reset()
    {
        FinishWriting();
        (s_values, s_path, s_isDirty, s_nextSave, s_hasFailed) = ([], null, false, 0, false);
        FrameLoop.Remove(FrameStep.FrameEnd, SaveWhenDue);
    }

    static void SaveAndWait()
    {
        Save();
        FinishWriting();
    }

    static void WriteNewest(string path)
    {
        if (Interlocked.Exchange(ref s_unwritten, null) is not { } content) return;
        try
        {
            SafeFile.Replace(path, content);
            s_hasFailed = false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            s_isDirty = true;
            if (!s_hasFailed) EngineLog.Warning($"Preferences could not be saved and will be tried again: {e.Message}");
            s_hasFailed = true;
        }
    }

    static void SaveWhenDue()
    {
        if (!s_isDirty || Time.UnscaledNow < s_nextSave) return;
        s_nextSave = Time.UnscaledNow + SaveInterval;
        Save();
    }

    static Dictionary<string, string> Read(string path)
    {
        byte[] bytes = SafeFile.OpenPatiently(() => File.ReadAllBytes(path));
        try { return TextMap.Read(bytes); }
        catch (JsonException e)
        {
            string aside = path + ".damaged";
            // Moved, since a full disk has no room for a copy.
            File.Move(path, aside, overwrite: true);
            EngineLog.Warning($"{path} is damaged ({e.Message}); it is kept as {aside} and preferences start anew.");
            return [];
        }
    }
}
