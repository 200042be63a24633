using Core.Texts;
using DorvoBrumo.Backend.Save;

namespace Core.LiveOps.Journey;

/// <summary>Knows which background the player has selected, and which one the menu shows.</summary>
public sealed partial class MetaBackgroundService : Service<MetaBackgroundService>, IPlayerSaveReloadable, ISyncedSettings
{
    public const string SelectedKey = "journey_selected_meta";

    string m_activeId = "";

    public event Action<string>? SelectionChanged;

    public event Action<string>? ActiveChanged;

    [Authored] public MetaBackgroundCatalog Catalog { get; set; } = null!;

    public string DefaultId => Catalog.DefaultMetaId;

    /// <summary>A selection that the player no longer owns reads as the default.</summary>
    public string SelectedId => OwnedOrDefault(Config.Get(SelectedKey, ""));

    /// <summary>What the menu shows. It lags behind the selection while that is being downloaded.</summary>
    public string ActiveId => OwnedOrDefault(m_activeId);

    public IEnumerable<string> SyncedKeys => [SelectedKey];

    public override void OnCreate() => m_activeId = "";

    public void OnPlayerSaveReset()
    {
        string selected = SelectedId;
        m_activeId = "";
        SelectionChanged?.Invoke(selected);
        ActiveChanged?.Invoke(ActiveId);
    }

    /// <summary>Called by the menu's view with the background that it shows.</summary>
    public void NotifyActive(string? id)
    {
        string before = ActiveId;
        m_activeId = id ?? "";
        if (ActiveId != before) ActiveChanged?.Invoke(ActiveId);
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
        SelectionChanged?.Invoke(id);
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

    static bool IsOwned(string? id) => JourneyService.Instance.IsMetaUnlocked(id);

    string OwnedOrDefault(string? id) => Catalog.IndexOf(id) >= 0 && IsOwned(id) ? id! : DefaultId;
}
