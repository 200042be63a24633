using System.Diagnostics.CodeAnalysis;
using Engine.Loop;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// The game's one store of settings, feature states and small saved values, read and written by key and type. It keeps
/// nothing itself: a read takes the first answer of its repositories in their order (server, cloud save, disk, memory),
/// a write goes to all that its <see cref="ConfigFlags"/> ask for. Main thread only.
/// </summary>
public static partial class Config
{
    static readonly ConfigNotificationManager s_listeners = new();

    /// <summary>Values that have been reported, by their keys: some are read in every frame.</summary>
    static readonly Dictionary<string, string> s_unreadable = [];

    /// <summary>Replaced as a whole by <see cref="AddRepo"/>, so that a read may add one.</summary>
    static IConfigRepo[] s_repos = [];

    static Config()
    {
        Reset();
        FreshStart.Add(Reset);
    }

    public static ConfigObjectMapper Mapper { get; private set; } = new();

    public static void AddRepo(IConfigRepo repo) => s_repos = [.. s_repos.Append(repo).OrderBy(each => each.Order)];

    /// <summary>The value, or the default if none has the key. Also asks the cloud save unless the flags say otherwise.</summary>
    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static T? Get<T>(string key, T? defaultValue = default, uint flags = ConfigFlags.Persistent | ConfigFlags.Sync) =>
        TryGet(key, flags, out T? value) ? value : defaultValue;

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
            if (s_unreadable.GetValueOrDefault(key) == text) return false;
            s_unreadable[key] = text;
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

    static void Reset()
    {
        s_listeners.Clear();
        s_unreadable.Clear();
        Mapper = new ConfigObjectMapper();
        s_repos = [];
        AddRepo(new DiskSaveConfigRepository());
        AddRepo(new RuntimeConfigRepository());
    }
}
