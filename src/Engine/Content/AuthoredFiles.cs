using Engine.Logging;
using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Cache of templates and data assets, each read once and then shared. All errors in a file are reported, and its valid parts are
/// still used.
/// </summary>
static class AuthoredFiles
{
    static readonly AssetCache<string> s_loaded = new();
    static readonly HashSet<string> s_beingRead = [], s_damaged = [];

    public static IEnumerable<T> Loaded<T>() => s_loaded.Kept.OfType<T>();

    /// <summary>True while the file's own values are still being read: references to it are fine, copies are not.</summary>
    public static bool IsBeingRead(string path) => s_beingRead.Contains(path);

    /// <summary>The file was read, and nothing in it could be used.</summary>
    public static bool IsDamaged(string path) => s_damaged.Contains(path);

    /// <summary>Null if there is no such file, or if it is damaged, which is reported once.</summary>
    public static object? Find(string path, Type wanted)
    {
        if (s_loaded.TryGet(path, out object? known)) return Check(known, path, wanted);
        if (IsDamaged(path) || !ContentFiles.Exists(path + ".xml")) return null;
        s_beingRead.Add(path);
        try
        {
            if (Read(path, wanted) is { } found) return Check(found, path, wanted);
            s_damaged.Add(path);
            return null;
        }
        finally { s_beingRead.Remove(path); }
    }

    public static void Release(string path) => s_loaded.Release(path);

    public static void Clear()
    {
        s_loaded.Clear();
        s_damaged.Clear();
    }

    /// <summary>Notifies an asset that all its fields have been read.</summary>
    public static void Finish(DataAsset asset)
    {
        try { asset.OnLoaded(); }
        catch (Exception e) { EngineLog.CallbackFailed(asset, nameof(DataAsset.OnLoaded), e); }
    }

    static object? Read(string path, Type wanted)
    {
        var file = ContentFile.Read(path + ".xml");
        if (file.Root is not { } root) return null;
        var builder = new ContentBuilder(file);
        string name = path[(path.LastIndexOf('/') + 1)..];
        if (root.Name is "Object" or "Use")
        {
            var template = builder.BuildTemplate(name);
            if (template == null) return null;
            s_loaded.Keep(path, template);
            builder.FillIn();
            return template;
        }

        if (builder.ReadPlainValue(wanted) is { } value)
        {
            s_loaded.Keep(path, value);
            return value;
        }

        var asset = builder.CreateAsset();
        if (asset == null) return null;
        asset.Name = name;
        s_loaded.Keep(path, asset);
        builder.Fill(asset);
        return asset;
    }

    static object Check(object found, string path, Type wanted)
    {
        if (wanted.IsInstanceOfType(found)) return found;
        string kind = found is SceneObject ? "template" : found.GetType().Name;
        throw new InvalidDataException($"content/{path}.xml is a {kind}, not a {wanted.Name}.");
    }
}
