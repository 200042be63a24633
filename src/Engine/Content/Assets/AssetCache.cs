using System.Diagnostics.CodeAnalysis;
using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Cache of loaded assets. A released asset is returned again while it is still referenced, since pools and the like would treat
/// a second copy as a different asset.
/// </summary>
sealed class AssetCache<TKey> where TKey : notnull
{
    readonly Dictionary<TKey, object> m_kept = [];
    readonly Dictionary<TKey, WeakReference> m_released = [];

    public IEnumerable<object> Kept => m_kept.Values;

    public void Keep(TKey key, object asset) => m_kept[key] = asset;

    public bool TryGet(TKey key, [NotNullWhen(true)] out object? asset)
    {
        if (!m_kept.TryGetValue(key, out asset) && m_released.Remove(key, out var released) && released.Target is { } held)
            m_kept[key] = asset = held;
        return asset is not (null or EngineObject { IsDestroyed: true });
    }

    public void Release(TKey key)
    {
        if (m_kept.Remove(key, out object? asset)) m_released[key] = new WeakReference(asset);
    }

    public void Clear()
    {
        m_kept.Clear();
        m_released.Clear();
    }
}
