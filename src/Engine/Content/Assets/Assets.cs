using Engine.Loop;

namespace Engine.Content;

/// <summary>
/// Loads the assets under content/ by path without extension, such as "art/ui/button-green" or "fonts/Baloo2". Each asset is
/// loaded once and shared. Every kind of asset has one loader, added by the module that owns the kind.
/// </summary>
public static class Assets
{
    static readonly Dictionary<Type, Func<string, object?>> s_loaders = [];
    static readonly AssetCache<(Type, string)> s_loaded = new();

    /// <summary>The loader returns null if nothing under content/ has that path, and may throw if the file is damaged.</summary>
    public static void AddLoader<T>(Func<string, T?> load) where T : class => s_loaders[typeof(T)] = load;

    public static T Load<T>(string path) where T : class =>
        Find<T>(path) ?? throw new FileNotFoundException($"There is no usable {typeof(T).Name} \"{path}\" under {App.ContentFolder}.");

    public static T? Find<T>(string path) where T : class => (T?)Find(typeof(T), path);

    /// <summary>Kinds without a loader of their own are authored: templates and data assets.</summary>
    public static object? Find(Type type, string path)
    {
        if (!s_loaders.TryGetValue(type, out var load)) return AuthoredFiles.Find(path, type);
        if (s_loaded.TryGet((type, path), out object? known)) return known;
        object? asset = load(path);
        if (asset != null) s_loaded.Keep((type, path), asset);
        return asset;
    }

    /// <summary>All assets of a kind that have been asked for so far.</summary>
    internal static IEnumerable<T> Loaded<T>() => s_loaded.Kept.OfType<T>();

    /// <summary>The kind of asset that has its own loader and that name; null for authored ones.</summary>
    internal static Type? KindNamed(string name) => s_loaders.Keys.FirstOrDefault(type => type.Name == name);

    /// <summary>Once nobody has the asset any more, its memory is free, and the next request reads it again.</summary>
    internal static void Release(Type type, string path)
    {
        s_loaded.Release((type, path));
        AuthoredFiles.Release(path);
    }

    /// <summary>Forgets what was loaded, so that the next request reads the files again.</summary>
    internal static void Clear()
    {
        s_loaded.Clear();
        AuthoredFiles.Clear();
    }
}
