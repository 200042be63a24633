/*
 * Finds out whether a background's large picture is on the device, downloads it if not, and loads
 * it. An id is first resolved through the catalogue by BigOf; an unknown id or an invalid
 * reference ends there with false or null. IsBigReady starts a missing download without waiting,
 * so a caller can be refused now and succeed on a later call. Downloads and loads that succeed are
 * remembered in m_ready.
 */
using Core.AssetPacks;
using Engine.Content;
using Engine.Drawing;

namespace Core.LiveOps.Journey;

/// <summary>Downloading and loading the pictures.</summary>
public sealed partial class MetaBackgroundService
{
    /// <summary>
    /// Ids enter after BigOf has accepted them, so null doesn't get into either set.
    /// </summary>
    readonly HashSet<string?> m_ready = [], m_downloading = [];

    static CDNAssetService Cdn => CDNAssetService.Instance;

    /// <summary>Whether the artwork can be loaded without the network. If not, its download starts.</summary>
    public bool IsBigReady(string? id)
    {
        if (BigOf(id) is not { } big) return false;
        // The set is asked first, which spares the blocking check once an id is known.
        if (m_ready.Contains(id) || NoteReady(id, Cdn.IsAssetDownloadedBlocking(big))) return true;
        EnsureBigDownloadedAsync(id).Forget();
        return false;
    }

    /// <summary>Answers false at once while a download of the same artwork is running.</summary>
    public async Promise<bool> EnsureBigDownloadedAsync(string? id)
    {
        if (BigOf(id) is not { } big) return false;
        if (m_ready.Contains(id)) return true;
        // Stands outside the try, so a refused second caller doesn't remove the first one's entry
        // in the finally.
        if (!m_downloading.Add(id)) return false;
        try { return NoteReady(id, await Cdn.EnsureDownloadedAsync(big, retryOnDataProcessError: true)); }
        catch (Exception exception)
        {
            Log.Warning($"{JourneyService.LogTag} Failed to download big asset for meta '{id}': {exception.Message}");
            return false;
        }
        finally { m_downloading.Remove(id); }
    }

    public async Promise<Sprite?> LoadBigAsync(string? id) =>
        BigOf(id) is { } big ? NoteLoaded(id, await Cdn.LoadAssetAsync(big)) : null;

    /// <summary>Blocks, so call it only if <see cref="IsBigReady"/>.</summary>
    public Sprite? LoadBig(string? id) => BigOf(id) is { } big ? NoteLoaded(id, Cdn.LoadAssetBlocking(big)) : null;

    public Sprite? LoadThumb(string? id) =>
        Catalog.TryGet(id, out var entry) && Loadable(entry.Thumb) is { } thumb ? Cdn.LoadAssetBlocking(thumb) : null;

    static AssetReference<Sprite>? Loadable(AssetReference<Sprite>? reference) =>
        reference is { IsValid: true } ? reference : null;

    AssetReference<Sprite>? BigOf(string? id) => Catalog.TryGet(id, out var entry) ? Loadable(entry.Big) : null;

    bool NoteReady(string? id, bool isReady)
    {
        // A false result doesn't take back an earlier true.
        if (isReady) m_ready.Add(id);
        return isReady;
    }

    Sprite? NoteLoaded(string? id, Sprite? artwork)
    {
        // A picture that loaded must be on the device, so later checks can skip the CDN service.
        NoteReady(id, artwork != null);
        return artwork;
    }
}
