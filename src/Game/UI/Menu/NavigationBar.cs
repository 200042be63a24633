using Core.Events;
using Core.Gameplay;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>The bar at the menu's foot, with a tab for each page. Anybody can ask it for a page with an event.</summary>
public sealed class NavigationBar
    : Component, IScrollWheel, IEventHandler<ShopOpenRequestEvent>, IEventHandler<HomeOpenRequestEvent>
{
    const float PollSeconds = 1;

    [Authored] Button m_shopButton = null!;
    [Authored] Button m_homeButton = null!;
    [Authored] Button m_leaderboardButton = null!;
    [Authored] SceneObject m_selectedShopView = null!;
    [Authored] SceneObject m_selectedHomeView = null!;

    /// <summary>The highlight of the third tab, the leaderboard.</summary>
    [Authored] SceneObject m_selectedSettingsView = null!;

    MainMenuPager? m_pager;
    double m_nextPoll;

    public override void OnCreate()
    {
        m_pager = Get<MainMenuPager>();
        m_shopButton.Clicked.Add(() => Open(MenuPage.Shop));
        m_homeButton.Clicked.Add(() => Open(MenuPage.Home));
        m_leaderboardButton.Clicked.Add(() => Open(MenuPage.Leaderboard));
        Service.EventManager.AddListener<ShopOpenRequestEvent>(this);
        Service.EventManager.AddListener<HomeOpenRequestEvent>(this);
    }

    public override void OnEnable()
    {
        ShowTabs();
        if (m_pager == null) return;
        m_pager.TargetChanged += OnTargetChanged;
        if (m_pager.IsReady) ShowSelected(m_pager.CurrentPage);
    }

    public override void OnUpdate()
    {
        if (Time.UnscaledNow >= m_nextPoll) ShowTabs();
    }

    public override void OnDisable()
    {
        if (m_pager != null) m_pager.TargetChanged -= OnTargetChanged;
    }

    public override void OnDestroy()
    {
        Service.EventManager.RemoveListener<ShopOpenRequestEvent>(this);
        Service.EventManager.RemoveListener<HomeOpenRequestEvent>(this);
    }

    public void OnEventReceived(ref ShopOpenRequestEvent evt) => Open(MenuPage.Shop);

    public void OnEventReceived(ref HomeOpenRequestEvent evt) => Open(MenuPage.Home);

    /// <summary>The mouse still rests on the tab that opened a page when its wheel is turned to look through that page.</summary>
    public void OnScrollWheel(PointerEvent e)
    {
        var list = m_pager != null ? m_pager.CurrentList : null;
        if (list != null) list.OnScrollWheel(e);
    }

    public void ShowSelected(MenuPage page)
    {
        Show(m_selectedShopView, page == MenuPage.Shop);
        Show(m_selectedHomeView, page == MenuPage.Home);
        Show(m_selectedSettingsView, page == MenuPage.Leaderboard);
    }

    /// <summary>A highlight rises by itself, and fades where it was.</summary>
    static void Show(SceneObject highlight, bool isShown)
    {
        if (!isShown) PastLook.Keep(highlight);
        highlight.SetActive(isShown);
    }

    /// <summary>The tabs that are there share the bar. The server may switch the leaderboard on or off at any time.</summary>
    void ShowTabs()
    {
        m_nextPoll = Time.UnscaledNow + PollSeconds;
        m_leaderboardButton.Owner.SetActive(MainMenuPager.HasLeaderboard);
    }

    void OnTargetChanged(MenuPage page, bool immediate) => ShowSelected(page);

    void Open(MenuPage page)
    {
        var hub = UIController.Instance!;
        if (page != MenuPage.Leaderboard) hub.SettingsUI.Close();
        if (m_pager != null && m_pager.IsReady)
        {
            m_pager.GoTo(page, animate: true);
            return;
        }

        if (page == MenuPage.Leaderboard && !MainMenuPager.PassLeaderboardGate()) return;
        ShowSelected(page);
        hub.ShowShopUI(page == MenuPage.Shop);
        hub.ShowLeaderboardUI(page == MenuPage.Leaderboard);
    }
}
