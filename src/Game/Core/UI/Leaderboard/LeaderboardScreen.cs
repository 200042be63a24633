/*
 * Shows the world's or the country's board when enabled, when the tab changes and on Refresh.
 * RefreshAsync uses the cached board if it is fresh, makes do with a stale one when there is no
 * network, and otherwise loads one behind the loading state. Show then merges in the player's own
 * entry, binds the list and falls back to the offline picture if there are no rows. Each refresh
 * takes a new number, and OnDisable raises it too, so that late answers are ignored.
 */
using Core.LiveOps.BrumoLeague;
using Core.Texts;
using DorvoBrumo.Backend;
using Engine.Device;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Rendering;
using ZarederIdeve.Contracts.Entities.Leaderboards;
using ZarederIdeve.Contracts.Entities.Players;

namespace Core.UI;

/// <summary>The best players of the world or of the player's country, or a picture while there are none.</summary>
public sealed partial class LeaderboardScreen : Component
{
    const string NoCountry = "ZZ";

    [Authored] SceneObject m_loadingState = null!;
    [Authored] SceneObject m_offlineState = null!;

    /// <summary>Hidden while there is nothing to choose.</summary>
    [Authored] SceneObject m_tabs = null!;

    [Authored] Toggle m_worldTabButton = null!;
    [Authored] Toggle m_countryTabButton = null!;
    [Authored] Text m_countryTabLabel = null!;

    Tab m_tab = Tab.World;

    /// <summary>Number of the latest refresh; the answer to an older one is dropped.</summary>
    int m_refreshVersion;

    FPSRequestHandle m_fpsHandle;

    public enum Tab
    {
        World = 0,
        Country = 1,
    }

    static BackendService Backend => BackendService.Instance;

    public override void OnCreate()
    {
        m_worldTabButton.TurnedOn.Add(() => SelectTab(Tab.World));
        m_countryTabButton.TurnedOn.Add(() => SelectTab(Tab.Country));
        SetUpList();
    }

    public override void OnEnable()
    {
        // Held only while the screen is enabled, like the frame rate request below; OnDisable
        // gives both back.
        Backend.PlayerChanged += OnPlayerChanged;
        m_fpsHandle = AdaptiveFPSService.Instance.AddFPSRequester(this, FPSMode.UltraHigh);
        ApplyTabVisuals();
        Refresh();
    }

    public override void OnDisable()
    {
        Backend.PlayerChanged -= OnPlayerChanged;
        AdaptiveFPSService.Instance.RemoveFPSRequester(m_fpsHandle);
        m_fpsHandle = default;
        m_refreshVersion++;
    }

    public void SelectTab(Tab tab)
    {
        // Choosing the current tab again must not start another load.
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
        // The keys use capitals, so "de" is looked up as country.DE, and shown as DE if that key
        // is missing.
        code = code!.ToUpperInvariant();
        return Loc.KeyExists($"country.{code}") ? Loc.Get($"country.{code}") : code;
    }

    /// <summary>
    /// The code ZZ counts as no country, just like null or an empty string, so no country tab is
    /// offered for it.
    /// </summary>
    static bool IsCountry(string? code) => !string.IsNullOrEmpty(code) && code != NoCountry;

    void OnPlayerChanged(Player? player) => ApplyTabVisuals();

    void ApplyTabVisuals()
    {
        string? country = Backend.CountryCode;
        m_countryTabLabel.Value = CountryDisplayName(country);
        // The tabs also stay while the country's board is selected, so that a player whose country
        // code has gone missing isn't stuck on it.
        m_tabs.SetActive(IsCountry(country) || m_tab == Tab.Country);
        m_countryTabButton.Owner.SetActive(IsCountry(country));
        (m_tab == Tab.Country ? m_countryTabButton : m_worldTabButton).SetWithoutNotify(true);
    }

    async Promise RefreshAsync(int version)
    {
        var backend = Backend;
        var board = m_tab == Tab.Country ? backend.CachedCountryPlayerBoard : backend.CachedGlobalPlayerBoard;
        bool isStale = backend.AreCachedBoardsStale;
        // A cached board with an empty list doesn't count, so it is requested again even if it is
        // fresh.
        bool hasRows = board?.Entries is { Count: > 0 };
        Log.Message($"[Leaderboard] Refresh v{version} tab={m_tab}: " +
            $"cached={Describe(board)}, stale={isStale}.");
        if (hasRows && !isStale)
        {
            Show(board);
            return;
        }

        if (Platform.Network.Reachability == Reachability.None)
        {
            Log.Message($"[Leaderboard] Refresh v{version}: no internet reachability — " +
                $"{(hasRows ? "binding the cached board (stale or not)" : "showing offline")}.");
            // Null makes Build return an empty list, even for a known player, and that is what
            // brings up the offline picture.
            Show(hasRows ? board : null);
            return;
        }

        ShowState(isLoading: true, isOffline: false);
        board = await (m_tab == Tab.Country ? backend.GetCountryPlayerBoardAsync(false) : backend.GetGlobalPlayerBoardAsync(false));
        Log.Message($"[Leaderboard] Refresh v{version} awaited path: board={Describe(board)}.");
        // During the wait the player may have changed the tab or closed the screen. The number has
        // then moved on, and showing this board would put the wrong rows on the screen.
        if (version != m_refreshVersion) return;
        // The country code may have changed during the wait, so label and tabs are set again.
        ApplyTabVisuals();
        Show(board);
    }

    void Show(LeaderboardPlayer? board)
    {
        Bind(LeaderboardEntries.Build(board, OwnEntry()));
        // Bind must come first, as it sets m_entries. An empty list from the server still gets the
        // player's own row and so isn't offline.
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
        // Without an id the player can't be told from the server's rows, so Build gets no own
        // entry to insert.
        if (string.IsNullOrEmpty(backend.PlayerId)) return null;
        // The profile's name wins over the backend's; if both are empty, the row shows the text of
        // leaderboard.you.
        string? name = PlayerProfile.Name.Length > 0 ? PlayerProfile.Name : backend.Player?.Username;
        return new(IsSelf: true, backend.PlayerId, string.IsNullOrEmpty(name) ? Loc.Get("leaderboard.you") : name,
            backend.Player?.TeamName, backend.CurrentLevel, PlayerProfile.Icon, PlayerProfile.Frame,
            BrumoLeagueService.Instance.CurrentLeague);
    }

    static string Describe(LeaderboardPlayer? board) =>
        board == null ? "null" : board.Entries == null ? "null-entries" : $"{board.Entries.Count} entries";
}
