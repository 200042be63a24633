using Engine.Device;
using Engine.Loop;

namespace Foundation;

/// <summary>The one save file behind all settings, variables and features.</summary>
public static class GlobalSave
{
    /// <summary>
    /// Keys that begin with it are nobody's settings: <see cref="Config"/> doesn't list them, and they aren't part of reports.
    /// </summary>
    public const string PrivatePrefix = "~";

    /// <summary>The game's time when the save was written, and what it was ahead of the machine's.</summary>
    const string TimeKey = PrivatePrefix + "time_ms", AheadKey = PrivatePrefix + "time_ahead_ms";

    static JsonSaveFile? s_file;

    static GlobalSave() => FreshStart.Add(Forget);

    /// <summary>Opened on first use and never closed.</summary>
    public static JsonSaveFile CurrentFile => s_file ?? Open();

    public static bool IsDirty => CurrentFile.IsDirty;

    /// <inheritdoc cref="JsonSaveFile.IsFailing"/>
    public static bool IsFailing => CurrentFile.IsFailing;

    /// <inheritdoc cref="JsonSaveFile.IsOvertaken"/>
    public static bool IsOvertaken => CurrentFile.IsOvertaken;

    /// <inheritdoc cref="JsonSaveFile.LookForNewer"/>
    public static void LookForNewer() => CurrentFile.LookForNewer();

    public static int ReadInt(string name) => CurrentFile.ReadInt(name);

    public static long ReadLong(string name) => CurrentFile.ReadLong(name);

    public static float ReadFloat(string name) => CurrentFile.ReadFloat(name);

    public static bool ReadBool(string name) => CurrentFile.ReadBool(name);

    /// <inheritdoc cref="JsonSaveFile.ReadString"/>
    public static string? ReadString(string name) => CurrentFile.ReadString(name);

    public static void WriteInt(string name, int value) => CurrentFile.WriteInt(name, value);

    public static void WriteLong(string name, long value) => CurrentFile.WriteLong(name, value);

    public static void WriteFloat(string name, float value) => CurrentFile.WriteFloat(name, value);

    public static void WriteBool(string name, bool value) => CurrentFile.WriteBool(name, value);

    public static void WriteString(string name, string value) => CurrentFile.WriteString(name, value);

    public static bool HasKey(string key) => CurrentFile.HasKey(key);

    public static bool DeleteKey(string key) => CurrentFile.DeleteKey(key);

    public static void GetKeys(List<string> keys) => CurrentFile.GetKeys(keys);

    public static void WriteTo(Dictionary<string, object> report) => CurrentFile.WriteTo(report);

    /// <summary>Call it right after a change that must survive; everything else is saved within a second.</summary>
    public static void SaveToDisk()
    {
        Preferences.Save();
        CurrentFile.SaveToDisk();
    }

    /// <inheritdoc cref="JsonSaveFile.SaveToDiskAsync"/>
    public static Promise<bool> SaveToDiskAsync()
    {
        Preferences.Save();
        return CurrentFile.SaveToDiskAsync();
    }

    public static void DeleteAll()
    {
        CurrentFile.Clear();
        CurrentFile.SaveToDisk();
    }

    static JsonSaveFile Open()
    {
        s_file = new JsonSaveFile("default");
        s_file.Open();
        if (s_file.HasInt(TimeKey) && s_file.HasInt(AheadKey)) GoOnFromLastRun(s_file);
        s_file.Saving += StoreTime;
        return s_file;
    }

    static void GoOnFromLastRun(JsonSaveFile file) => Time.WallClock.GoOnFrom(
        DateTimeOffset.FromUnixTimeMilliseconds(file.ReadLong(TimeKey)), TimeSpan.FromMilliseconds(file.ReadLong(AheadKey)));

    static void StoreTime()
    {
        var (now, ahead) = Time.WallClock.Read();
        WriteLong(TimeKey, now.ToUnixTimeMilliseconds());
        WriteLong(AheadKey, (long)ahead.TotalMilliseconds);
    }

    internal static void Forget()
    {
        s_file?.Dispose();
        s_file = null;
    }
}
