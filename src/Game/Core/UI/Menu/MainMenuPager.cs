using Engine.Input;
using Engine.Loop;
using Engine.UI.Events;

namespace Core.UI;

/// <summary>
/// Moves the menu's three pages side by side. Its position runs from 0 (shop) over 1 (home) to 2 (leaderboard);
/// a side page is open exactly while some of it is seen.
/// </summary>
public sealed partial class MainMenuPager : Component
{
    const int ShopSlot = (int)MenuPage.Shop;
    const int HomeSlot = (int)MenuPage.Home;
    const int LeaderboardSlot = (int)MenuPage.Leaderboard;
    const int PageCount = 3;
    const float SnapSmoothTime = 0.22f;

    /// <summary>How far a finger may slip on a button before the press becomes a drag, in 160ths of an inch.</summary>
    const float TapSlopDp = 20;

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

    static MainMenuPager() => FreshStart.Add(static () => Active = null);

    /// <summary>The page that the pager is going to, and whether it jumped there.</summary>
    public event Action<MenuPage, bool>? TargetChanged;

    public static MainMenuPager? Active { get; private set; }

    public MenuPage CurrentPage => (MenuPage)m_current;

    public bool IsReady => m_initialized && IsActiveAndEnabled;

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
        TargetChanged?.Invoke(CurrentPage, true);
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
        TargetChanged?.Invoke((MenuPage)slot, false);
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
        TargetChanged?.Invoke((MenuPage)slot, true);
    }

    void Settle(int slot)
    {
        m_animating = false;
        m_position = m_current = slot;
        if (slot != ShopSlot) ClosePage(ShopSlot);
        if (slot != LeaderboardSlot) ClosePage(LeaderboardSlot);
        CommitShopIfCurrent();
    }
}
