using Engine.Loop;
using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Loads assets asynchronously, for content that isn't needed from the start. A key is the path of an asset, or the label of a
/// pack. A request completes in the next frame, or once the remote pack that it needs has been downloaded.
/// </summary>
public static class Catalogue
{
    static readonly List<AssetHandle> s_waiting = [];
    static readonly Dictionary<(Type Type, string Path), int> s_users = [];
    static readonly Dictionary<SceneObject, AssetHandle> s_instances = [];
    static readonly Dictionary<AssetPack, IPackRequest> s_openPacks = [];
    static IReadOnlyList<AssetPack> s_packs = [];

    static Catalogue() => FrameLoop.Add(FrameStep.PostedWork, 10, FinishWaiting);

    /// <summary>Maps a key to the path that is loaded; set it to redirect requests.</summary>
    public static Func<string, string>? AddressTransform { get; set; }

    /// <summary>Without one, requests for remote packs fail.</summary>
    public static IPackSource? Source { get; set; }

    public static LoadingPriority Priority { get; set; } = LoadingPriority.Normal;

    /// <summary>
    /// Those that content/project.xml lists, and one for each feature, whose label is its folder: "features/shop".
    /// </summary>
    public static IReadOnlyList<AssetPack> Packs
    {
        get => s_packs;
        internal set => s_packs = value;
    }

    /// <summary>Lists a further pack. It takes the place of one of the same label.</summary>
    public static void AddPack(AssetPack pack) => s_packs = [pack, .. s_packs.Where(other => other.Label != pack.Label)];

    /// <summary>The pack that must be downloaded for an asset or a label; null for what ships with the game.</summary>
    public static AssetPack? RemotePackOf(string key)
    {
        foreach (var pack in s_packs)
        {
            if (pack.IsRemote && (pack.Label == key || pack.RemoteKeys.Contains(key))) return pack;
        }

        return null;
    }

    public static AssetHandle<T> Load<T>(string key) where T : class
    {
        var id = (typeof(T), Path: AddressOf(key));
        bool isUser = false;
        return Begin(
            () =>
            {
                var asset = Assets.Load<T>(id.Path);
                s_users[id] = s_users.GetValueOrDefault(id) + 1;
                isUser = true;
                return asset;
            },
            () => { if (isUser && s_users.TryGetValue(id, out int users)) s_users[id] = users - 1; },
            Open(key));
    }

    /// <summary>Clones a template below a parent. Once the clone is destroyed, <see cref="ReleaseUnused()"/> forgets the template.</summary>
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
            template.Release,
            template.Pack);
        return handle;
    }

    /// <summary>The assets of a label, or the one asset of that path: one key for each file, in order.</summary>
    public static AssetHandle<IReadOnlyList<string>> Locate(string key) => Begin(() => KeysOf(key));

    /// <summary>Bytes still to be fetched for an asset or a label. Fails if there is nothing of that key.</summary>
    public static AssetHandle<long> GetDownloadSize(string key) => Begin(() => BytesToDownload(key));

    /// <summary>Makes sure that an asset or all assets of a label are on the disk. Fails if they can't be had.</summary>
    public static AssetHandle<long> Download(string key) => Begin(
        () => BytesToDownload(key) == 0 ? 0L : throw new IOException($"Nothing can download \"{key}\"."), pack: Open(key));

    /// <summary>Forgets an asset at once if all its handles have been released. For large ones, such as music.</summary>
    public static void ReleaseUnused<T>(string key) where T : class => ReleaseIfUnused((typeof(T), AddressOf(key)));

    /// <summary>Forgets loaded assets whose handles have all been released. A later request reads them again.</summary>
    public static void ReleaseUnused()
    {
        foreach (var (instance, handle) in s_instances.ToArray())
        {
            if (!instance.IsDestroyed) continue;
            s_instances.Remove(instance);
            handle.Release();
        }

        foreach (var id in s_users.Keys.ToArray()) ReleaseIfUnused(id);
    }

    static void ReleaseIfUnused((Type Type, string Path) id)
    {
        if (!s_users.TryGetValue(id, out int users) || users > 0) return;
        s_users.Remove(id);
        Assets.Release(id.Type, id.Path);
    }

    static AssetHandle<T> Begin<T>(Func<T> work, Action? release = null, IPackRequest? pack = null)
    {
        var handle = new AssetHandle<T>(work, release) { Pack = pack };
        s_waiting.Add(handle);
        return handle;
    }

    /// <summary>Handles share one request per pack. It is made again if it failed, or if its files have been deleted.</summary>
    static IPackRequest? Open(string key)
    {
        if (Source == null || RemotePackOf(key) is not { } pack) return null;
        if (s_openPacks.TryGetValue(pack, out var open) && (!open.IsDone || open.Error == null && Source.IsDownloaded(pack)))
            return open;
        return s_openPacks[pack] = Source.Open(pack);
    }

    static void FinishWaiting()
    {
        // Requests made during this pass are handled in the next frame.
        int count = s_waiting.Count, kept = 0, turns = Priority switch
        {
            LoadingPriority.Low => 1,
            LoadingPriority.BelowNormal => 4,
            _ => int.MaxValue,
        };
        for (int i = 0; i < count; i++)
        {
            if (s_waiting[i].IsReady && turns-- > 0) s_waiting[i].WaitForCompletion();
            else s_waiting[kept++] = s_waiting[i];
        }

        s_waiting.RemoveRange(kept, count - kept);
    }

    static string AddressOf(string key) => AddressTransform is { } transform ? transform(key) : key;

    static IReadOnlyList<string> KeysOf(string key)
    {
        foreach (var pack in s_packs)
        {
            if (pack.Label == key) return pack.Keys;
        }

        return RemotePackOf(key) != null || ContentFiles.ExistsAsAsset(AddressOf(key)) ? [key] : [];
    }

    static long BytesToDownload(string key)
    {
        if (KeysOf(key).Count == 0) throw new FileNotFoundException($"There is no asset or label \"{key}\".");

        // A pack of unknown size must not pass for one that is there.
        return RemotePackOf(key) is { } pack && Source?.IsDownloaded(pack) != true ? Math.Max(pack.DownloadSize, 1) : 0;
    }

    internal static void Reset()
    {
        s_waiting.Clear();
        s_users.Clear();
        s_instances.Clear();
        s_openPacks.Clear();
        s_packs = [];
        (AddressTransform, Source) = (null, null);
        Priority = LoadingPriority.Normal;
    }
}
