namespace Foundation;

/// <summary>Names an asset of the <see cref="AssetResolver"/>.</summary>
public sealed class WeakAssetReferenceT<T> where T : EngineObject
{
    /// <summary>From 1 on; -1 for none.</summary>
    [Authored] public int Id { get; set; } = -1;

    /// <summary>Null until it was asked for.</summary>
    public T? ResolvedAsset { get; internal set; }
}
