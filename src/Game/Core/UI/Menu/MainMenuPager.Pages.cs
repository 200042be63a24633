using Core.Gameplay;
using Core.Texts;
using DorvoBrumo.Backend;

namespace Core.UI;

/// <summary>Opens and closes the side pages, and yields to pages that other code opens.</summary>
public sealed partial class MainMenuPager
{
    const int NoPage = -1;

    /// <summary>By slot: the pager has opened this side page.</summary>
    readonly bool[] m_owned = new bool[PageCount];

    /// <summary>A side page that other code has opened. It covers the menu, and nothing is paged until it closes.</summary>
    int m_foreignPage = NoPage;

    static ReadOnlySpan<int> SideSlots => [ShopSlot, LeaderboardSlot];

    bool HasForeignPage => m_foreignPage != NoPage;

    /// <summary>Without a server that fills it, the leaderboard isn't part of the menu.</summary>
    public static bool HasLeaderboard => LeaderboardFeature.Enabled && (BackendService.Instance.IsConfigured || HasCachedBoard);

    static bool HasCachedBoard => BackendService.Instance.CachedGlobalPlayerBoard?.Entries is { Count: > 0 };

    /// <summary>Only what the server has sent, or can send now, is worth a look.</summary>
    public static bool CanOpenLeaderboard() =>
        HasLeaderboard && LeaderboardFeature.IsLevelReached && (BackendService.Instance.IsConnected || HasCachedBoard);

    /// <summary>Tells the player why, if the leaderboard can't be opened.</summary>
    public static bool PassLeaderboardGate()
    {
        bool canOpen = CanOpenLeaderboard();
        if (!canOpen) ShowBlockedWarning();
        return canOpen;
    }

    static void ShowBlockedWarning()
    {
        if (!HasLeaderboard || UIController.Instance == null) return;
        UIController.Instance.ShowWarningText(LeaderboardFeature.IsLevelReached
            ? Loc.Get("_noInternetInfo")
            : Loc.Get("unlocks_at", ("number", LeaderboardFeature.UnlockLevel)));
    }

    ScreenSlot SideScreen(int slot) => slot == ShopSlot ? m_hub.ShopUI : m_hub.LeaderboardUI;

    void AdoptOpenPages()
    {
        foreach (int slot in SideSlots) m_owned[slot] = SideScreen(slot).IsShown;
        m_foreignPage = NoPage;
    }

    void OpenPage(int slot)
    {
        if (slot == HomeSlot || m_owned[slot]) return;
        m_owned[slot] = true;
        if (slot == ShopSlot) m_hub.ShowShopUI(true, ShopOpenSource.MainMenu, commit: false);
        else m_hub.ShowLeaderboardUI(true);
    }

    void ClosePage(int slot)
    {
        if (!m_owned[slot]) return;
        m_owned[slot] = false;
        if (slot == ShopSlot) m_hub.ShowShopUI(false, ShopOpenSource.MainMenu, commit: true);
        else m_hub.ShowLeaderboardUI(false);
    }

    /// <summary>A shop that is only glimpsed during a swipe doesn't count as a visit.</summary>
    void CommitShopIfCurrent()
    {
        if (m_current == ShopSlot && m_owned[ShopSlot]) m_hub.CommitShopOpen(ShopOpenSource.MainMenu);
    }

    void WatchSidePages()
    {
        foreach (int slot in SideSlots)
        {
            bool isOpen = SideScreen(slot).IsShown;
            if (m_owned[slot] && !isOpen)
            {
                m_owned[slot] = false;
                if (slot == m_current || IsInView(slot)) JumpTo(HomeSlot);
            }
            else if (!m_owned[slot] && isOpen && !HasForeignPage)
            {
                m_foreignPage = slot;
                JumpTo(slot == m_current ? HomeSlot : m_current);
            }
            else if (!isOpen && m_foreignPage == slot)
            {
                m_foreignPage = NoPage;
            }
        }
    }
}
