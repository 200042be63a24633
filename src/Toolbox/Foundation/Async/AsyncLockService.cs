/*
 * Looks up a lock asset by exact name in an authored list; the first match wins, and an unknown
 * name throws.
 */
namespace Foundation.Async;

/// <summary>Finds the game's locks by their name.</summary>
public sealed class AsyncLockService : Service<AsyncLockService>
{
    [Authored] List<AsyncLockAsset> m_lockAssets = [];

    public AsyncLockAsset GetAsset(string name)
    {
        var asset = m_lockAssets.Find(asset => asset.Name == name);
        return asset != null ? asset : throw new KeyNotFoundException($"AsyncLockAsset with name \"{name}\" not found.");
    }
}
