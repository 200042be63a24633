namespace Foundation;

public static partial class Config
{
    /// <summary>The stored form of null.</summary>
    const string NullText = "_null_";

    /// <summary>
    /// Writes the value to every repository that the flags ask for and tells the key's listeners if what a read gives has
    /// changed. Nothing reaches the disk before <see cref="GlobalSave.SaveToDisk"/> or the next flush, within a second.
    /// </summary>
    public static void Set<T>(string key, T value, uint flags = ConfigFlags.Default)
    {
        if (string.IsNullOrWhiteSpace(key))
        {
            Log.Exception(new ArgumentException($"Key cannot be null or whitespace. (value: {value})", nameof(key)));
            return;
        }
        if (value == null)
        {
            Log.Exception(new ArgumentNullException(
                nameof(value), $"Value cannot be null for key {key}. Writing string \"{NullText}\" instead."));
            Set(key, NullText, flags);
            return;
        }

        bool oldExists = TryGet(key, flags, out T? oldValue);
        if (oldExists && !Admits(flags, ConfigFlags.Override))
        {
            Log.Warning($"Config value for key {key} already exists and override flag is not set");
            return;
        }

        string? objectName = typeof(T).IsValueType ? null : Mapper.GetName(key, value);
        var written = WriteText(key, objectName ?? TypeConverter.Convert<T, string>(value), flags);
        bool newExists = TryGet(key, flags, out T? newValue);
        bool added = newExists && !oldExists;
        bool changed = newExists && oldExists && !EqualityComparer<T>.Default.Equals(oldValue, newValue);
        if (added || changed)
        {
            if (Admits(flags, ConfigFlags.Notify)) s_listeners.NotifyValueChanged(key, oldValue, newValue);
        }
        else if (!EqualityComparer<T>.Default.Equals(newValue, value))
        {
            string source = TryGetReaderRepo(key, out var reader) ? reader.GetType().Name : "an unknown source";
            Log.Warning(
                $"Config value for key {key} was set to {value} but it's overridden as {newValue} by {source}. "
                + $"Old value exists: {oldExists}, New value exists: {newExists}, "
                + $"Value added: {added}, Value changed: {changed}, "
                + $"Flags: {ConfigFlags.ConvertUIntToEnumFlagsString(flags)}, "
                + $"first written repo: {written.First?.GetType().Name}, "
                + $"last written repo: {written.Last?.GetType().Name}");
        }
    }

    /// <summary>True when the key was there and is gone everywhere. Listeners aren't notified.</summary>
    public static bool Delete(string key)
    {
        bool existed = Exists(key);
        foreach (var repo in s_repos) (repo as IConfigWriter)?.Delete(key);
        return existed && !Exists(key);
    }

    static (IConfigWriter? First, IConfigWriter? Last) WriteText(string key, string text, uint flags)
    {
        IConfigWriter? first = null, last = null;
        foreach (var repo in s_repos)
        {
            if (repo is not IConfigWriter writer || !Admits(flags, repo.RequiredFlags)) continue;
            if (writer.SupportsGenericWrites) writer.Write<string>(key, text, flags);
            else writer.Write(key, text, flags);
            first ??= writer;
            last = writer;
        }
        return (first, last);
    }
}
