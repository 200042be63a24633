using Core.AssetPacks;
using Core.Texts;
using DorvoBrumo.Backend.Save;
using Engine.Content;
using Engine.Drawing;

namespace Core.LiveOps.Journey;

/// <summary>Knows which background the player has selected, and which one the menu shows.</summary>
public sealed class MetaBackgroundService : Service<MetaBackgroundService>, IPlayerSaveReloadable
{
    public const string SelectedKey = "journey_selected_meta";

    readonly HashSet<string?> m_ready = [], m_downloading = [];
    string m_activeId = "";

    public event Action<string>? SelectionChanged;

    public event Action<string>? ActiveChanged;

    [Authored] public MetaBackgroundCatalog Catalog { get; set; } = null!;

    public string DefaultId => Catalog.DefaultMetaId;

    /// <summary>A selection that the player no longer owns reads as the default.</summary>
    public string SelectedId => OwnedOrDefault(Config.Get(SelectedKey, ""));

    /// <summary>What the menu shows. It lags behind the selection while that is being downloaded.</summary>
    public string ActiveId => OwnedOrDefault(m_activeId);

    static CDNAssetService Cdn => CDNAssetService.Instance;

    public override void OnCreate() => m_activeId = "";

    public void OnPlayerSaveReset()
    {
        string selected = SelectedId;
        m_activeId = "";
        Listeners.Notify(SelectionChanged, selected);
        Listeners.Notify(ActiveChanged, ActiveId);
    }

    /// <summary>Called by the menu's view with the background that it shows.</summary>
    public void NotifyActive(string? id)
    {
        string before = ActiveId;
        m_activeId = id ?? "";
        if (ActiveId != before) Listeners.Notify(ActiveChanged, ActiveId);
    }

    /// <summary>Stores nothing, but starts the download of an artwork that is missing.</summary>
    public MetaSelectResult CanSelect(string? id)
    {
        if (Catalog.IndexOf(id) < 0) return MetaSelectResult.Unknown;
        if (!IsOwned(id)) return MetaSelectResult.NotOwned;
        return id == ActiveId || IsBigReady(id) ? MetaSelectResult.Success : MetaSelectResult.NotDownloaded;
    }

    public MetaSelectResult TrySelect(string id)
    {
        var result = CanSelect(id);
        if (result == MetaSelectResult.NotDownloaded) TalvenAnalytics.SendEvent(new JourneyMetaEquipBlockedAnalyticsEvent(id));
        if (result != MetaSelectResult.Success || id == ActiveId) return result;
        Config.Set(SelectedKey, id, ConfigFlags.Synced);
        Listeners.Notify(SelectionChanged, id);
        return result;
    }

    /// <summary>Numbered by the ladder; by the catalogue for a background that isn't on it.</summary>
    public string GetChapterName(string? id)
    {
        int index = Catalog.IndexOf(id);
        if (index < 0) return "";
        int chapter = JourneyService.Instance.Ladder.GetChapterNumber(id);
        return Loc.Get("journey_chapter", ("n", chapter > 0 ? chapter : index + 1));
    }

    /// <summary>Whether the artwork can be loaded without the network. If not, its download starts.</summary>
    public bool IsBigReady(string? id)
    {
        if (BigOf(id) is not { } big) return false;
        if (m_ready.Contains(id) || NoteReady(id, Cdn.IsAssetDownloadedBlocking(big))) return true;
        EnsureBigDownloadedAsync(id).Forget();
        return false;
    }

    /// <summary>Answers false at once while a download of the same artwork is running.</summary>
    public async Promise<bool> EnsureBigDownloadedAsync(string? id)
    {
        if (BigOf(id) is not { } big) return false;
        if (m_ready.Contains(id)) return true;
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

    static bool IsOwned(string? id) => JourneyService.Instance.IsMetaUnlocked(id);

    static AssetReference<Sprite>? Loadable(AssetReference<Sprite>? reference) =>
        reference is { IsValid: true } ? reference : null;

    string OwnedOrDefault(string? id) => Catalog.IndexOf(id) >= 0 && IsOwned(id) ? id! : DefaultId;

    AssetReference<Sprite>? BigOf(string? id) => Catalog.TryGet(id, out var entry) ? Loadable(entry.Big) : null;

    bool NoteReady(string? id, bool isReady)
    {
        if (isReady) m_ready.Add(id);
        return isReady;
    }

    Sprite? NoteLoaded(string? id, Sprite? artwork)
    {
        NoteReady(id, artwork != null);
        return artwork;
    }
}

/// <summary>The player chose a background whose artwork isn't downloaded.</summary>
public sealed class JourneyMetaEquipBlockedAnalyticsEvent : AnalyticsEvent
{
    public JourneyMetaEquipBlockedAnalyticsEvent(string? metaId) => AddParameter(new("meta_id", metaId ?? ""));

    public override string event_name => "journey_meta_equip_blocked";
}

/// <summary>Whether a background can be put on the menu.</summary>
public enum MetaSelectResult
{
    Success = 0,
    Unknown = 1,
    NotOwned = 2,
    NotDownloaded = 3,
}
