using Engine.Assets;
using Engine.Loop;
using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Assets on request, for content that isn't needed from the start. A key is the path of an asset, or the label of a
/// pack. All content is shipped with the game, so there is never anything left to download; callers ask all the same,
/// and a request is answered in the next frame.
/// </summary>
public static class Catalogue
{
    static readonly List<AssetHandle> s_waiting = [];
    static readonly Dictionary<(Type Type, string Path), int> s_users = [];
    static readonly Dictionary<SceneObject, AssetHandle> s_instances = [];
    static IReadOnlyList<AssetPack> s_packs = [];

    static Catalogue()
    {
        FrameLoop.Add(FrameStep.PostedWork, 10, FinishWaiting);
        FreshStart.Add(Reset);
    }

    /// <summary>Maps a key to the path that is loaded; set it to redirect requests.</summary>
    public static Func<string, string>? AddressTransform { get; set; }

    public static LoadingPriority Priority { get; set; } = LoadingPriority.Normal;

    /// <summary>
    /// Those that content/project.xml lists, and one for each feature, whose label is its folder: "features/shop".
    /// </summary>
    public static IReadOnlyList<AssetPack> Packs
    {
        get => s_packs;
        internal set => s_packs = value;
    }

    public static AssetHandle<T> Load<T>(string key) where T : class
    {
        var id = (typeof(T), Path: AddressOf(key));
        bool isUser = false;
        return Begin(
            () =>
            {
                var asset = Assets.Assets.Load<T>(id.Path);
                s_users[id] = s_users.GetValueOrDefault(id) + 1;
                isUser = true;
                return asset;
            },
            () => { if (isUser && s_users.TryGetValue(id, out int users)) s_users[id] = users - 1; });
    }

    /// <summary>Clones a template below a parent. <see cref="ReleaseInstance"/> ends what it makes.</summary>
    public static AssetHandle<SceneObject> Instantiate(string key, SceneObject? parent = null)
    {
        var template = Load<SceneObject>(key);
        AssetHandle<SceneObject> handle = null!;
        handle = Begin(
            () =>
            {
                template.WaitForCompletion();
                if (template.Error is { } error) throw error;
                var instance = template.Result!.Clone(parent);
                s_instances[instance] = handle;
                return instance;
            },
            template.Release);
        return handle;
    }

    /// <summary>Destroys an instance and releases its template. False if the catalogue didn't make it.</summary>
    public static bool ReleaseInstance(SceneObject instance)
    {
        if (!s_instances.Remove(instance, out var handle)) return false;
        instance.Destroy();
        handle.Release();
        return true;
    }

    /// <summary>The assets of a label, or the one asset of that path: one key for each file, in order.</summary>
    public static AssetHandle<IReadOnlyList<string>> Locate(string key) => Begin(() => KeysOf(key));

    /// <summary>Bytes still to be fetched for an asset or a label: none. Fails if there is nothing of that key.</summary>
    public static AssetHandle<long> GetDownloadSize(string key) => Begin(() => Require(key));

    /// <summary>Makes sure that an asset or all assets of a label are on the disk. Fails if they aren't.</summary>
    public static AssetHandle<long> Download(string key) => Begin(() => Require(key));

    /// <summary>Forgets loaded assets whose handles have all been released. A later request reads them again.</summary>
    public static void ReleaseUnused()
    {
        foreach (var (instance, handle) in s_instances.ToArray())
        {
            if (!instance.IsDestroyed) continue;
            s_instances.Remove(instance);
            handle.Release();
        }

        foreach (var ((type, path), users) in s_users.ToArray())
        {
            if (users > 0) continue;
            s_users.Remove((type, path));
            Assets.Assets.Release(type, path);
        }
    }

    static AssetHandle<T> Begin<T>(Func<T> work, Action? release = null)
    {
        var handle = new AssetHandle<T>(work, release);
        s_waiting.Add(handle);
        return handle;
    }

    static void FinishWaiting()
    {
        // Requests made during this pass are handled in the next frame.
        int count = Math.Min(s_waiting.Count, Priority switch
        {
            LoadingPriority.Low => 1,
            LoadingPriority.BelowNormal => 4,
            _ => int.MaxValue,
        });
        for (int i = 0; i < count; i++) s_waiting[i].WaitForCompletion();
        s_waiting.RemoveRange(0, count);
    }

    static string AddressOf(string key) => AddressTransform is { } transform ? transform(key) : key;

    static IReadOnlyList<string> KeysOf(string key)
    {
        foreach (var pack in s_packs)
        {
            if (pack.Label == key) return pack.Keys;
        }

        return ContentFiles.ExistsAsAsset(AddressOf(key)) ? [key] : [];
    }

    static long Require(string key) =>
        KeysOf(key).Count > 0 ? 0 : throw new FileNotFoundException($"There is no asset or label \"{key}\".");

    static void Reset()
    {
        s_waiting.Clear();
        s_users.Clear();
        s_instances.Clear();
        s_packs = [];
        AddressTransform = null;
        Priority = LoadingPriority.Normal;
    }
}
