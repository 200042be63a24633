using System.Diagnostics.CodeAnalysis;
using Engine.Content;
using Foundation.Asynchronous;

namespace Foundation;

/// <summary>Loads templates and data assets by short keys that content assigns. Each is loaded once and shared.</summary>
public sealed class AssetResolverService : Service<AssetResolverService>
{
    readonly Dictionary<string, AssetReference<EngineObject>> m_referenceMap = new(32);
    readonly Dictionary<string, AssetHandle<EngineObject>> m_loads = new(32);

    [Authored] public List<AssetResolverEntry> Entries { get; set; } = [];

    public override void OnCreate()
    {
        base.OnCreate();
        m_referenceMap.Clear();
        for (int i = Entries.Count - 1; i >= 0; i--)
        {
            string key = Entries[i].Key;
            if (string.IsNullOrWhiteSpace(key)) Log.Warning($"[AssetResolverService] Removed entry with empty key at index {i}");
            else if (m_referenceMap.TryAdd(key, Entries[i].Reference)) continue;
            else Log.Warning("[AssetResolverService] Duplicate key found: " + key);
            Entries.RemoveAt(i);
        }

        foreach (var entry in Entries)
        {
            if (entry.LoadOnStart) LoadAssetAsync(entry.Key).Forget();
        }
    }

    public bool IsAssetReady(string key) => m_loads.TryGetValue(key, out var load) && load.Status == AssetStatus.Succeeded;

    public async Promise LoadAssetAsync(string key)
    {
        // If the shared load has failed, this caller starts a new one.
        while (m_loads.ContainsKey(key))
        {
            if (IsAssetReady(key)) return;
            await Promise.Yield();
        }

        if (!m_referenceMap.TryGetValue(key, out var reference))
            throw new ArgumentException("No asset reference found for key " + key, nameof(key));
        var load = m_loads[key] = reference.Load();
        try
        {
            await load.ToPromise();
        }
        catch (Exception exception)
        {
            m_loads.Remove(key);
            throw new InvalidOperationException("Failed to load asset with key " + key, exception.GetBaseException());
        }
    }

    /// <summary>Releases the asset for all its users.</summary>
    public async Promise UnloadAssetAsync(string key)
    {
        if (!m_loads.TryGetValue(key, out var load)) return;
        await Promise.WaitUntil(load, static load => load.IsDone);

        // Another caller may have released it meanwhile, and a third loaded it again.
        if (!m_loads.TryGetValue(key, out var current) || current != load) return;
        m_loads.Remove(key);
        load.Release();
    }

    /// <summary>Never loads anything. Throws if the asset is there but of another class.</summary>
    public bool TryGetAsset<T>(string key, [NotNullWhen(true)] out T? asset) where T : class
    {
        asset = null;
        if (!IsAssetReady(key)) return false;
        object found = m_loads[key].Result!;
        asset = found as T ?? throw new InvalidCastException(
            $"Asset with key {key} is not of type {typeof(T).Name}. It is of type {found.GetType().Name}");
        return true;
    }

    public async Promise<T> GetAssetAsync<T>(string key) where T : class
    {
        if (TryGetAsset<T>(key, out var asset)) return asset;
        await LoadAssetAsync(key);
        return TryGetAsset(key, out asset) ? asset : throw new InvalidOperationException("Failed to load asset with key " + key);
    }

    /// <summary>Does nothing if the asset isn't loaded.</summary>
    public void RunIfReady<T>(string key, Action<T> action) where T : class
    {
        if (TryGetAsset<T>(key, out var asset)) action(asset);
    }
}

/// <summary>An asset of the <see cref="AssetResolverService"/>.</summary>
public sealed class AssetResolverEntry
{
    [Authored] public string Key { get; set; } = "";

    [Authored] public AssetReference<EngineObject> Reference { get; set; } = null!;

    [Authored] public bool LoadOnStart { get; set; }
}
