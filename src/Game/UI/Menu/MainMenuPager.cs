using System.Numerics;
using Core.Gameplay;
using Core.Texts;
using DorvoBrumo.Backend;
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;
using Engine.UI.Events;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>
/// Moves the menu's three pages side by side. Its position runs from 0 (shop) over 1 (home) to 2 (leaderboard);
/// a side page is open exactly while some of it is seen.
/// </summary>
public sealed class MainMenuPager : Component
{
    const int ShopSlot = (int)MenuPage.Shop;
    const int HomeSlot = (int)MenuPage.Home;
    const int LeaderboardSlot = (int)MenuPage.Leaderboard;
    const int PageCount = 3;
    const float SnapSmoothTime = 0.22f;

    /// <summary>How far a finger may slip on a button before the press becomes a drag, in 160ths of an inch.</summary>
    const float TapSlopDp = 20;

    const int NoPage = -1;

    /// <summary>Exponential decay rate of the drag speed while the finger rests.</summary>
    const float SpeedDecay = 20;

    [Authored] float m_flickSpeed = 1.2f;
    [Authored] float m_maxOvershoot = 0.12f;

    /// <summary>A pull this far towards a leaderboard that can't be opened shows the reason.</summary>
    [Authored] float m_blockedWarningPull = 0.06f;

    /// <summary>Moves with the home page.</summary>
    [Authored] SpriteRenderer? m_background;

    [Authored] Camera? m_menuCamera;

    UIController m_hub = null!;
    bool m_initialized;
    float m_position = HomeSlot;
    int m_current = HomeSlot;

    /// <summary>The last slot that can be reached.</summary>
    int m_maxSlot = HomeSlot;

    bool m_animating;
    int m_animTo;
    EventSystem? m_thresholdOwner;
    int m_previousDragThreshold;

    /// <summary>By slot: the pager has opened this side page.</summary>
    readonly bool[] m_owned = new bool[PageCount];

    /// <summary>A side page that other code has opened. It covers the menu, and nothing is paged until it closes.</summary>
    int m_foreignPage = NoPage;

    int m_dragPointer;

    /// <summary>Where the finger would have the pages without the rubber band.</summary>
    float m_rawPosition;

    int m_dragFromSlot;
    float m_dragStartPosition;

    /// <summary>In pages a second.</summary>
    float m_velocity;

    int m_lastDragFrame;
    bool m_leaderboardBlocked;
    readonly MainMenuPage?[] m_pages = new MainMenuPage?[PageCount];

    /// <summary>By slot: the screen that was last searched for its page. Side screens are built when they first open.</summary>
    readonly SceneObject?[] m_searchedScreens = new SceneObject?[PageCount];

    Vector3 m_backgroundBase;

    /// <summary>The page that the pager is going to, and whether it jumped there.</summary>
    public event Action<MenuPage, bool>? TargetChanged;

    public static MainMenuPager? Active { get; private set; }

    public MenuPage CurrentPage => (MenuPage)m_current;

    /// <summary>The list on that page, if it has one.</summary>
    public ScrollView? CurrentList
    {
        get
        {
            var page = m_pages[m_current];
            return page != null ? page.Owner.GetBelow<ScrollView>() : null;
        }
    }

    public bool IsReady => m_initialized && IsActiveAndEnabled;

    static ReadOnlySpan<int> SideSlots => [ShopSlot, LeaderboardSlot];

    bool HasForeignPage => m_foreignPage != NoPage;

    /// <summary>Without a server that fills it, the leaderboard isn't part of the menu.</summary>
    public static bool HasLeaderboard => LeaderboardFeature.Enabled && (BackendService.Instance.IsConfigured || HasCachedBoard);

    static bool HasCachedBoard => BackendService.Instance.Leaderboards.CachedGlobalPlayerBoard?.Entries is { Count: > 0 };

    public bool IsDragging { get; private set; }

    public override void OnCreate()
    {
        if (m_background != null) m_backgroundBase = m_background.Owner.Position;
    }

    public override void OnEnable()
    {
        Active = this;
        TryInitialize();
    }

    public override void OnLateUpdate()
    {
        if (!m_initialized && !TryInitialize()) return;
        WatchSidePages();
        WatchDrag();
        if (m_animating) StepAnimation();
        LayOut();
    }

    public override void OnDisable()
    {
        if (Active == this) Active = null;
        m_initialized = m_animating = IsDragging = false;
        if (m_thresholdOwner != null) m_thresholdOwner.DragThreshold = m_previousDragThreshold;
        m_thresholdOwner = null;
        ResetLayout();
    }

    public void GoTo(MenuPage page, bool animate)
    {
        if (!IsReady || HasForeignPage) return;
        int slot = (int)page;
        if (slot == LeaderboardSlot && !m_owned[LeaderboardSlot] && !PassLeaderboardGate()) return;
        m_maxSlot = slot == LeaderboardSlot || m_owned[LeaderboardSlot] ? LeaderboardSlot : HomeSlot;
        IsDragging = false;
        OpenPage(slot);
        if (animate) AnimateTo(slot);
        else JumpTo(slot);
    }

    bool TryInitialize()
    {
        if (UIController.Instance == null) return false;
        m_hub = UIController.Instance;
        RaiseTapSlop();
        AdoptOpenPages();
        m_position = m_current = m_owned[ShopSlot] ? ShopSlot : m_owned[LeaderboardSlot] ? LeaderboardSlot : HomeSlot;
        m_maxSlot = m_owned[LeaderboardSlot] ? LeaderboardSlot : HomeSlot;
        CommitShopIfCurrent();
        LayOut();
        Listeners.Notify(TargetChanged, CurrentPage, true);
        return m_initialized = true;
    }

    void RaiseTapSlop()
    {
        var events = Scenes.FindComponents<EventSystem>().Find(each => each.Owner.Scene == Owner.Scene);
        if (events == null)
        {
            Log.Warning($"[MainMenuPager] No EventSystem in scene '{Owner.Scene?.Name}': the tap slop is not applied.", this);
            return;
        }

        (m_thresholdOwner, m_previousDragThreshold) = (events, events.DragThreshold);
        int slop = (int)MathF.Round(Screen.Dpi > 0 ? TapSlopDp * Screen.Dpi / 160 : TapSlopDp);
        events.DragThreshold = Math.Max(events.DragThreshold, slop);
    }

    void SetPosition(float position)
    {
        m_position = position;
        if (IsInView(ShopSlot)) OpenPage(ShopSlot);
        if (m_maxSlot == LeaderboardSlot && IsInView(LeaderboardSlot)) OpenPage(LeaderboardSlot);
    }

    bool IsInView(int slot) => MathF.Abs(slot - m_position) < 1;

    void AnimateTo(int slot)
    {
        OpenPage(slot);
        Listeners.Notify(TargetChanged, (MenuPage)slot, false);
        if (MathF.Abs(slot - m_position) < 0.001f) Settle(slot);
        else (m_animating, m_animTo) = (true, slot);
    }

    /// <summary>The square root of the distance shrinks linearly, so the page slows down as it arrives.</summary>
    void StepAnimation()
    {
        float distance = m_animTo - m_position;
        float root = MathF.Sqrt(MathF.Abs(distance)) - Time.UnscaledDelta / (2 * SnapSmoothTime);
        if (root <= 0) Settle(m_animTo);
        else SetPosition(m_animTo - MathF.Sign(distance) * root * root);
    }

    void JumpTo(int slot)
    {
        IsDragging = false;
        Settle(slot);
        Listeners.Notify(TargetChanged, (MenuPage)slot, true);
    }

    void Settle(int slot)
    {
        m_animating = false;
        m_position = m_current = slot;
        if (slot != ShopSlot) ClosePage(ShopSlot);
        if (slot != LeaderboardSlot) ClosePage(LeaderboardSlot);
        CommitShopIfCurrent();
    }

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
        if (LeaderboardFeature.IsLevelReached) UIController.Instance.ShowWarningText(Loc.Get("_noInternetInfo"));
        else UIController.Instance.TellUnlockLevel(LeaderboardFeature.UnlockLevel);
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
        if (slot == ShopSlot) m_hub.ShowShopUI(false);
        else m_hub.LeaderboardUI.Close();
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

    public bool BeginDrag(int pointerId)
    {
        if (!IsReady || IsDragging || HasForeignPage) return false;
        m_dragFromSlot = m_animating ? m_animTo : m_current;
        m_dragStartPosition = m_rawPosition = m_position;
        (IsDragging, m_animating, m_velocity, m_dragPointer, m_lastDragFrame) = (true, false, 0, pointerId, Time.Frame);
        m_leaderboardBlocked = !m_owned[LeaderboardSlot] && !CanOpenLeaderboard();
        m_maxSlot = m_leaderboardBlocked ? HomeSlot : LeaderboardSlot;
        return true;
    }

    public void Drag(int pointerId, float deltaPixels)
    {
        if (!IsDragging || pointerId != m_dragPointer || Screen.Width <= 0) return;
        float way = -deltaPixels / Screen.Width;
        m_rawPosition += way;
        m_velocity += (way / MathF.Max(Time.UnscaledDelta, 0.0001f) - m_velocity) * 0.5f;
        m_lastDragFrame = Time.Frame;
        float inside = Math.Clamp(m_rawPosition, ShopSlot, m_maxSlot);
        SetPosition(inside + RubberBand(m_rawPosition - inside));
    }

    public void EndDrag(int pointerId)
    {
        if (!IsDragging || pointerId != m_dragPointer) return;
        IsDragging = false;
        if (m_leaderboardBlocked && m_rawPosition > HomeSlot + m_blockedWarningPull) ShowBlockedWarning();
        int target = Math.Clamp((int)TargetOnRelease(), ShopSlot, m_maxSlot);
        if (target != m_dragFromSlot) ReportSwipe(target);
        AnimateTo(target);
    }

    float TargetOnRelease()
    {
        if (MathF.Abs(m_velocity) < m_flickSpeed) return MathF.Round(m_position);
        float reached = m_position - m_dragStartPosition + m_dragFromSlot;
        return m_velocity > 0 ? MathF.Ceiling(reached) : MathF.Floor(reached);
    }

    float RubberBand(float excess) => m_maxOvershoot > 0
        ? MathF.Sign(excess) * m_maxOvershoot * (1 - 1 / (MathF.Abs(excess) * 0.5f / m_maxOvershoot + 1))
        : 0;

    void WatchDrag()
    {
        if (!IsDragging) return;
        if (PlayerInput.Touches.IsEmpty)
        {
            Log.Warning("[MainMenuPager] Drag ended without an EndDrag; releasing.", this);
            EndDrag(m_dragPointer);
        }
        else if (m_lastDragFrame != Time.Frame)
        {
            m_velocity *= MathF.Exp(-SpeedDecay * Time.UnscaledDelta);
        }
    }

    void ReportSwipe(int target)
    {
        try { TalvenAnalytics.SendEvent(new ScreenSwipedAnalyticsEvent((MenuPage)m_dragFromSlot, (MenuPage)target)); }
        catch (Exception exception) { Log.Exception(new Exception("Failed to send screen_swiped analytics", exception), this); }
    }

    void LayOut()
    {
        for (int slot = 0; slot < PageCount; slot++)
        {
            FindPage(slot);
            PlacePage(m_pages[slot], slot == m_foreignPage ? 0 : slot - m_position);
        }

        PlaceBackground(HomeSlot - m_position);
    }

    void ResetLayout()
    {
        foreach (var page in m_pages) PlacePage(page, 0);
        PlaceBackground(0);
    }

    void FindPage(int slot)
    {
        var screen = slot == HomeSlot ? m_hub.MainUI : SideScreen(slot).Existing;
        if (screen == null || screen == m_searchedScreens[slot]) return;
        m_searchedScreens[slot] = screen;
        var page = m_pages[slot] = screen.GetBelow<MainMenuPage>(includeInactive: true);
        var expected = (MenuPage)slot;
        if (page == null) Log.Warning($"[MainMenuPager] {screen.Name} has no MainMenuPage — the {expected} page will not slide.");
        else if (page.Page != expected)
            Log.Warning($"[MainMenuPager] {screen.Name}'s MainMenuPage is set to {page.Page}, expected {expected}.");
    }

    static void PlacePage(MainMenuPage? page, float pagesToTheRight)
    {
        if (page == null || page.Root.Parent == null) return;
        var root = page.Root;
        float x = pagesToTheRight * root.Parent!.Width;
        if (!Mathx.Approximately(root.AnchoredPosition.X, x)) root.AnchoredPosition = root.AnchoredPosition with { X = x };
    }

    void PlaceBackground(float pagesToTheRight)
    {
        if (m_background == null) return;
        var position = m_backgroundBase + ScreenWidthAtBackground() * pagesToTheRight;
        if (m_background.Owner.Position != position) m_background.Owner.Position = position;
        m_background.Enabled = MathF.Abs(pagesToTheRight) < 1;
    }

    /// <summary>From the screen's left edge to its right, in the world.</summary>
    Vector3 ScreenWidthAtBackground()
    {
        if (m_menuCamera == null) m_menuCamera = Camera.Main;
        if (m_menuCamera == null) return Vector3.Zero;
        float depth = m_menuCamera.DistanceOf(m_backgroundBase);
        return m_menuCamera.ViewportToWorld(new Vector3(1, 0, depth)) - m_menuCamera.ViewportToWorld(new Vector3(0, 0, depth));
    }
}

/// <summary>The player swiped to another page of the menu.</summary>
public sealed class ScreenSwipedAnalyticsEvent : AnalyticsEvent
{
    public ScreenSwipedAnalyticsEvent(MenuPage from, MenuPage to)
    {
        AddParameter(new("direction", to > from ? "left" : "right"));
        AddParameter(new("from_page", from.ToString().ToLowerInvariant()));
        AddParameter(new("to_page", to.ToString().ToLowerInvariant()));
    }

    public override string event_name => "screen_swiped";
}
