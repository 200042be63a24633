using System.Globalization;
using System.Numerics;
using Core.Texts;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Device;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Rendering;
using Foundation.UIComponents;
using ZarederIdeve.Contracts.Entities.Leaderboards;
using ZarederIdeve.Contracts.Entities.Players;
using static Core.UI.LeaderboardUserEntry;

namespace Core.UI;

/// <summary>The best players of the world or of the player's country, or a picture while there are none.</summary>
public sealed class LeaderboardScreen : Component, ILazyScrollRectController
{
    const string NoCountry = "ZZ";
    const float ScrollSeconds = 0.75f;

    /// <summary>A list that scrolls less than this needs no buttons.</summary>
    const double LeastRange = 5;

    const double EndTolerance = 0.001;

    [Authored] SceneObject m_loadingState = null!;
    [Authored] SceneObject m_offlineState = null!;

    /// <summary>Hidden while there is nothing to choose.</summary>
    [Authored] SceneObject m_tabs = null!;

    [Authored] Toggle m_worldTabButton = null!;
    [Authored] Toggle m_countryTabButton = null!;
    [Authored] Text m_countryTabLabel = null!;
    [Authored] LazyScrollRect m_scroll = null!;
    [Authored] PrefabPool m_rowPool = null!;

    /// <summary>A pinned copy of the player's row, shown until the real one scrolls into view.</summary>
    [Authored] LeaderboardUserEntry m_ghostRow = null!;

    [Authored] Button m_scrollTopButton = null!;
    [Authored] Button m_scrollBottomButton = null!;

    /// <summary>Stands in the list's upper padding, and scrolls away with the rows.</summary>
    [Authored] Rect m_podium = null!;

    /// <summary>In rank order.</summary>
    [Authored] List<LeaderboardWinner> m_winners = [];

    Tab m_tab = Tab.World;

    /// <summary>Number of the latest refresh; the answer to an older one is dropped.</summary>
    int m_refreshVersion;

    FPSRequestHandle m_fpsHandle;
    List<LeaderboardUserEntry.Entry> m_entries = [];
    int m_selfIndex = -1;
    LeaderboardUserEntry? m_selfRow;
    int m_runningAnimations;

    /// <summary>Rows shrink with a list that is narrower than the screens are laid out for, and never grow.</summary>
    float m_fitScale = 1;

    public enum Tab
    {
        World = 0,
        Country = 1,
    }

    static BackendService Backend => BackendService.Instance;

    double Range => m_scroll.GetTotalHeight() - m_scroll.Viewport.Height;

    public override void OnCreate()
    {
        m_worldTabButton.TurnedOn.Add(() => SelectTab(Tab.World));
        m_countryTabButton.TurnedOn.Add(() => SelectTab(Tab.Country));
        SetUpList();
    }

    public override void OnEnable()
    {
        Backend.PlayerChanged += OnPlayerChanged;
        m_fpsHandle = AdaptiveFPSService.Instance.AddFPSRequester(this, FPSMode.UltraHigh);
        ApplyTabVisuals();
        Refresh();
    }

    public override void OnLateUpdate()
    {
        if (m_runningAnimations == 0 && m_entries.Count > 0) FitRows();
        m_scroll.UpdateNow();
        m_podium.AnchoredPosition = new Vector2(0, (float)m_scroll.Position);
        m_ghostRow.Owner.SetActive(m_selfIndex >= 0 && IsOwnRowBelowGhost());
        if (m_runningAnimations > 0) return;
        m_scrollTopButton.Owner.SetActive(Range > LeastRange && m_scroll.Position > EndTolerance);
        m_scrollBottomButton.Owner.SetActive(Range > LeastRange && m_scroll.Position < Range - EndTolerance);
    }

    public override void OnDisable()
    {
        Backend.PlayerChanged -= OnPlayerChanged;
        m_fpsHandle.Dispose();
        m_fpsHandle = default;
        m_refreshVersion++;
    }

    public void SelectTab(Tab tab)
    {
        if (tab == m_tab) return;
        m_tab = tab;
        ApplyTabVisuals();
        Refresh();
    }

    public void Refresh() => RefreshAsync(++m_refreshVersion).Forget();

    /// <summary>The country in the player's language; its code if we have no name for it.</summary>
    public static string CountryDisplayName(string? code)
    {
        if (!IsCountry(code)) return Loc.Get("country.local");
        code = code!.ToUpperInvariant();
        return Loc.KeyExists($"country.{code}") ? Loc.Get($"country.{code}") : code;
    }

    static bool IsCountry(string? code) => !string.IsNullOrEmpty(code) && code != NoCountry;

    void OnPlayerChanged(Player? player) => ApplyTabVisuals();

    void ApplyTabVisuals()
    {
        string? country = Backend.CountryCode;
        m_countryTabLabel.Value = CountryDisplayName(country);
        m_tabs.SetActive(IsCountry(country) || m_tab == Tab.Country);
        m_countryTabButton.Owner.SetActive(IsCountry(country));
        (m_tab == Tab.Country ? m_countryTabButton : m_worldTabButton).SetWithoutNotify(true);
    }

    async Promise RefreshAsync(int version)
    {
        var boards = Backend.Leaderboards;
        var board = m_tab == Tab.Country ? boards.CachedCountryPlayerBoard : boards.CachedGlobalPlayerBoard;
        bool isStale = boards.AreCachedBoardsStale;
        bool hasRows = board?.Entries is { Count: > 0 };
        Log.Message($"[Leaderboard] Refresh v{version} tab={m_tab}: cached={Describe(board)}, stale={isStale}.");
        if (hasRows && !isStale)
        {
            Show(board);
            return;
        }

        if (Platform.Network.Reachability == Reachability.None)
        {
            Log.Message($"[Leaderboard] Refresh v{version}: no internet reachability — " +
                $"{(hasRows ? "binding the cached board (stale or not)" : "showing offline")}.");
            Show(hasRows ? board : null);
            return;
        }

        // Until the answer comes, this tab's last board stands in, and never the other one's.
        Bind(LeaderboardEntries.Build(board, OwnEntry()));
        ShowState(isLoading: true, isOffline: false);
        board = await (m_tab == Tab.Country ? boards.GetCountryPlayerBoardAsync(false) : boards.GetGlobalPlayerBoardAsync(false));
        Log.Message($"[Leaderboard] Refresh v{version} awaited path: board={Describe(board)}.");
        if (version != m_refreshVersion) return;
        ApplyTabVisuals();
        Show(board);
    }

    void Show(LeaderboardPlayer? board)
    {
        Bind(LeaderboardEntries.Build(board, OwnEntry()));
        ShowState(isLoading: false, isOffline: m_entries.Count == 0);
    }

    void ShowState(bool isLoading, bool isOffline)
    {
        m_loadingState.SetActive(isLoading);
        m_offlineState.SetActive(isOffline);
    }

    static LeaderboardUserEntry.Entry? OwnEntry()
    {
        var backend = Backend;
        string player = PlayerSaveService.OwnerId;
        if (player.Length == 0) return null;
        string? name = PlayerProfile.Name.Length > 0 ? PlayerProfile.Name : backend.Player?.Username;
        return new(IsSelf: true, player, string.IsNullOrEmpty(name) ? Loc.Get("leaderboard.you") : name,
            backend.Player?.TeamName, ProgressSync.CurrentLevel, PlayerProfile.Icon, PlayerProfile.Frame,
            ProgressSync.CurrentLeague);
    }

    static string Describe(LeaderboardPlayer? board) =>
        board == null ? "null" : board.Entries == null ? "null-entries" : $"{board.Entries.Count} entries";

    [Callable]
    public void ScrollToSelf()
    {
        if (m_selfIndex < 0 || Range <= 0) return;
        double target = m_scroll.GetItemPosition(m_selfIndex, 0.5) - m_scroll.Viewport.Height / 2;
        ScrollAsync(Math.Clamp(target, 0, Range)).Forget();
    }

    [Callable]
    public void OnScrollTopClicked()
    {
        m_scrollTopButton.Owner.SetActive(false);
        ScrollAsync(0).Forget();
    }

    [Callable]
    public void OnScrollBottomClicked()
    {
        m_scrollBottomButton.Owner.SetActive(false);
        ScrollAsync(Range).Forget();
    }

    public int GetItemCount() => m_entries.Count;

    public double GetItemHeight(int index, Rect container) =>
        (m_scroll.Spacing + m_ghostRow.Rect.Height) * m_fitScale - m_scroll.Spacing;

    public void OnItemVisible(int index, out object? view, out Rect? viewTransform)
    {
        var pooled = m_rowPool.Rent();
        var row = pooled.Get<LeaderboardUserEntry>()!;
        row.Bind(m_entries[index]);
        row.Owner.LocalScale = new Vector3(m_fitScale, m_fitScale, 1);
        if (index == m_selfIndex) m_selfRow = row;
        (view, viewTransform) = (pooled, row.Rect);
    }

    public void OnItemInvisible(int index, object view)
    {
        if (index == m_selfIndex) m_selfRow = null;
        m_rowPool.TryReturn((PoolObject)view);
    }

    public void OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex) { }

    void SetUpList()
    {
        m_scroll.SetController(this);
        if (m_rowPool.Template.AutoReturnAfterMs < 0) return;
        Log.Error("[Leaderboard] Row pool template has AutoReturnAfterMs >= 0; rows will vanish while scrolled into view. " +
            "Set the template's AutoReturnAfterMs to -1.", this);
    }

    void Bind(List<LeaderboardUserEntry.Entry> entries)
    {
        (m_entries, m_selfIndex, m_selfRow) = (entries, entries.FindIndex(static entry => entry.IsSelf), null);
        if (m_selfIndex >= 0) m_ghostRow.Bind(entries[m_selfIndex]);
        BindPodium();
        RebuildList();
        Log.Message($"[Leaderboard] Bind: {entries.Count} entries, selfIndex={m_selfIndex}, total={m_scroll.GetTotalHeight():0}.");
    }

    void FitRows()
    {
        float scale = MathF.Min(1, m_scroll.Viewport.Width / Canvas.Of(Owner)!.Root.ReferenceSize.X);
        if (MathF.Abs(scale - m_fitScale) < 0.001f) return;
        m_fitScale = scale;
        m_ghostRow.Owner.LocalScale = m_podium.Owner.LocalScale = new Vector3(scale, scale, 1);
        RebuildList();
    }

    void RebuildList()
    {
        m_scroll.Refresh();
        m_scroll.PrecalculateTotalHeights();
    }

    void BindPodium()
    {
        m_podium.Owner.SetActive(m_entries.Count > 0);
        for (int i = 0; i < m_winners.Count; i++)
        {
            m_winners[i].Owner.SetActive(i < m_entries.Count);
            if (i < m_entries.Count) m_winners[i].Bind(m_entries[i]);
        }
    }

    bool IsOwnRowBelowGhost()
    {
        if (m_selfRow == null) return m_selfIndex < m_scroll.ItemCount && m_scroll.GetItemDirection(m_selfIndex) > 0;
        var ghost = m_ghostRow.Rect;
        var top = m_selfRow.Owner.ToWorld(new Vector3(0, m_selfRow.Rect.Area.Max.Y, 0));
        return ghost.Owner.ToLocal(top).Y < ghost.Area.Max.Y - 1;
    }

    async Promise ScrollAsync(double position)
    {
        m_runningAnimations++;
        try { await m_scroll.AnimateToPosition(position, ScrollSeconds, JTEase.InOutQuad); }
        finally { m_runningAnimations--; }
    }
}

/// <summary>Turns a board of the server into rows. The player's own row comes from this machine, whose data is newer.</summary>
public static class LeaderboardEntries
{
    public const int MaxBoardSize = 1000;

    /// <summary>Ranks are positions in the list; the player stands after all others of the same level.</summary>
    /// <param name="self">Null for a player whom the server doesn't know yet.</param>
    public static List<Entry> Build(LeaderboardPlayer? board, Entry? self)
    {
        if (board?.Entries == null) return [];
        var rows = board.Entries
            .Where(row => row != null && (self == null || row.PlayerId != self.Value.Id)).Select(ToEntry).ToList();
        if (self is { } own)
        {
            int place = rows.FindIndex(row => row.Level < own.Level);
            rows.Insert(place < 0 ? rows.Count : place, own);
        }

        return [.. rows.Take(MaxBoardSize).Select(static (row, index) => row with { Rank = index + 1 })];
    }

    static Entry ToEntry(LeaderboardEntryPlayer row) => new(
        IsSelf: false, row.PlayerId, row.Name, row.TeamName, Level: (int)row.Score,
        IconIndex: int.TryParse(row.ProfilePicture?.Value, CultureInfo.InvariantCulture, out int icon) ? icon : 0,
        FrameIndex: row.ProfilePicture?.FrameId ?? 0, League: row.Progression1);
}
