namespace Foundation;

/// <summary>
/// A list of assets whose positions, counted from 1, are their ids. Other assets can refer to them without loading them.
/// </summary>
public sealed class AssetResolver : DataAsset
{
    static AssetResolver? s_instance;

    [Authored] List<EngineObject> m_assets = [];

    /// <summary>Becomes <see cref="Instance"/> when it is loaded.</summary>
    [Authored] bool m_singletonInstance;

    public static AssetResolver Instance
    {
        get => s_instance != null ? s_instance : throw new InvalidOperationException("Cannot find instance of AssetResolver!");
        set => s_instance = value;
    }

    public override void OnLoaded()
    {
        if (m_singletonInstance) s_instance = this;
    }

    /// <summary>Null if there is no such asset any more.</summary>
    public EngineObject? Resolve(int id)
    {
        var asset = m_assets.ElementAtOrDefault(id - 1);
        return asset != null ? asset : null;
    }

    public T Resolve<T>(int id) where T : EngineObject
    {
        if (id < 1 || id > m_assets.Count)
            throw new KeyNotFoundException("Requested weak asset entry does not exist (index out of range)");
        var asset = Resolve(id);
        if (asset == null) throw new KeyNotFoundException("Requested weak asset entry does not exist");
        return asset is T wanted ? wanted : throw new InvalidCastException(
            "Requested weak asset entry exists but types do not match "
            + $"(Requested:{typeof(T).FullName}, Actual type:{asset.GetType().FullName})");
    }

    /// <summary>Looks the asset up only once for each reference.</summary>
    public T Resolve<T>(WeakAssetReferenceT<T> assetRef) where T : EngineObject
    {
        if (assetRef.ResolvedAsset == null) assetRef.ResolvedAsset = Resolve<T>(assetRef.Id);
        return assetRef.ResolvedAsset;
    }
}
