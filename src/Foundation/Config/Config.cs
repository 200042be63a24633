using System.Diagnostics.CodeAnalysis;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// The game's one store of settings, feature states and small saved values, read and written by key and type. It keeps
/// nothing itself: a read takes the first answer of its repositories in their order (server, cloud save, disk, memory),
/// a write goes to all that its <see cref="ConfigFlags"/> ask for. Main thread only.
/// </summary>
public static class Config
{
    /// <summary>The stored form of null.</summary>
    const string NullText = "_null_";

    static readonly ConfigNotificationManager s_listeners = new();

    /// <summary>Bad values that have been reported, by their keys: some are read in every frame.</summary>
    static readonly Dictionary<string, string> s_faults = [];

    /// <summary>Replaced as a whole by <see cref="AddRepo"/>, so that a read may add one.</summary>
    static IConfigRepo[] s_repos = [new DiskSaveConfigRepository(), new RuntimeConfigRepository()];

    public static ConfigObjectMapper Mapper { get; private set; } = new();

    public static void AddRepo(IConfigRepo repo) => s_repos = [.. s_repos.Append(repo).OrderBy(each => each.Order)];

    /// <summary>The value, or the default if none has the key. Also asks the cloud save unless the flags say otherwise.</summary>
    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static T? Get<T>(string key, T? defaultValue = default, uint flags = ConfigFlags.Persistent | ConfigFlags.Sync) =>
        TryGet(key, flags, out T? value) ? value : defaultValue;

    /// <summary>
    /// Doesn't ask the cloud save, and needn't: whatever is synced is on the disk, too. A listener's first call reads the same way.
    /// </summary>
    public static bool TryGet<T>(string key, [MaybeNullWhen(false)] out T value) => TryGet(key, ConfigFlags.Default, out value);

    public static bool TryGet<T>(string key, uint flags, [MaybeNullWhen(false)] out T value)
    {
        CheckKey(key);
        foreach (var repo in s_repos)
        {
            if (repo is IConfigReader reader && Admits(flags, repo.RequiredReadFlags) && TryGetFromRepo(reader, key, out value))
                return true;
        }
        value = default;
        return false;
    }

    /// <summary>Whether any repository has the key, whatever flags it asks for.</summary>
    public static bool Exists(string key)
    {
        CheckKey(key);
        return TryGetReaderRepo(key, out _);
    }

    /// <summary>The repository whose value counts.</summary>
    public static bool TryGetReaderRepo(string key, [NotNullWhen(true)] out IConfigReader? reader)
    {
        foreach (var repo in s_repos)
        {
            reader = repo as IConfigReader;
            if (reader != null && reader.KeyExists(key)) return true;
        }
        reader = null;
        return false;
    }

    /// <summary>All keys, each once and sorted, in place of what the list held.</summary>
    public static void GetKeys(List<string> keys)
    {
        keys.Clear();
        foreach (var repo in s_repos) repo.GetKeys(keys);
        var sorted = keys.Distinct().Order(StringComparer.Ordinal).ToArray();
        keys.Clear();
        keys.AddRange(sorted);
    }

    /// <summary>False for engine objects, which have no text to be stored as.</summary>
    public static bool IsValidType<T>() => !typeof(EngineObject).IsAssignableFrom(typeof(T));

    /// <summary>
    /// Calls the listener with the old and the new value whenever the key's value changes; by default also at once, with the
    /// current value as both, if there is one.
    /// </summary>
    public static void AddListener<T>(string key, Action<T?, T?> listener, bool invokeImmediately = true) =>
        s_listeners.AddListener(key, listener, invokeImmediately);

    /// <summary>Ends the newest registration of the listener.</summary>
    public static void RemoveListener<T>(string key, Action<T?, T?> listener) => s_listeners.RemoveListener(key, listener);

    /// <summary>For repositories whose values arrive later: tells the listeners unless an earlier one hides the value.</summary>
    public static void NotifyValueAvailable(IConfigRepo repo, string key, string value)
    {
        if (!TryGetReaderRepo(key, out var reader) || reader == repo) s_listeners.NotifyValueChanged(key, null, value);
    }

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

        if (Admits(flags, ConfigFlags.Persistent)) ReportLeftOut(key, flags);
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

    static bool TryGetFromRepo<T>(IConfigReader reader, string key, [MaybeNullWhen(false)] out T value)
    {
        if (reader.TryRead<T>(key, out value)) return true;
        if (!reader.TryRead(key, out string? text)) return false;
        if (!typeof(T).IsValueType && Mapper.TryGetObject(key, text, out value)) return true;
        try
        {
            value = TypeConverter.Convert<string, T>(text);
            return true;
        }
        catch (Exception exception)
        {
            if (s_faults.GetValueOrDefault(key) == text) return false;
            s_faults[key] = text;
            Log.Exception(new InvalidDataException(
                $"Failed to parse config value for key {key} to type {typeof(T).Name}, {text}", exception));
            return false;
        }
    }

    static bool Admits(uint flags, ConfigFlags required) => (flags & required) == required;

    static void CheckKey(string key)
    {
        if (string.IsNullOrWhiteSpace(key)) throw new ArgumentException("Key cannot be null or whitespace.", nameof(key));
    }

    static void ReportLeftOut(string key, uint flags)
    {
        foreach (var repo in s_repos)
        {
            if (repo is not IConfigWriter writer || Admits(flags, repo.RequiredFlags) || !writer.Requires(key)) continue;
            Log.Error($"Config value for key {key} was written without {ConfigFlags.ConvertUIntToEnumFlagsString(repo.RequiredFlags)}, "
                + $"so {repo.GetType().Name} keeps its older value");
        }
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

/// <summary>
/// Lets a setting hold an object that has no text form: the setting stores the name that the object is mapped to here.
/// </summary>
public sealed class ConfigObjectMapper
{
    readonly Dictionary<ObjectKey, object> m_objects = [];

    public void Add(string key, string objectName, object value) => m_objects[new ObjectKey(key, objectName)] = value;

    public bool TryGetObject<T>(string key, string objectName, [MaybeNullWhen(false)] out T value)
    {
        object? mapped = m_objects.Count == 0 ? null : m_objects.GetValueOrDefault(new ObjectKey(key, objectName));
        value = mapped is T typed ? typed : default;
        return mapped is T;
    }

    /// <summary>The name of this very object, not of an equal one; of several names, the one that it has for the key.</summary>
    public string? GetName(string key, object value)
    {
        string? name = null;
        foreach (var (objectKey, mapped) in m_objects)
        {
            if (!ReferenceEquals(mapped, value)) continue;
            if (objectKey.Key == key) return objectKey.ObjectName;
            name ??= objectKey.ObjectName;
        }
        return name;
    }

    sealed record ObjectKey(string Key, string ObjectName);
}
