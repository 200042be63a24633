using System.Numerics;
using Core.LiveOps;
using Core.Texts;
using DorvoBrumo.IAP;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.Shop;

/// <summary>The tile of the free video. It stands first while it is ready, and last with a countdown while it is not.</summary>
public sealed class ShopAdOfferView : Component
{
    [Authored] Button m_watchButton = null!;
    [Authored] SceneObject m_readyRoot = null!, m_cooldownRoot = null!;
    [Authored] Text m_timerText = null!;
    [Authored] Rect m_tooltipAnchor = null!;

    ShopController m_owner = null!;
    Rect m_viewport = null!;
    int m_topSiblingIndex, m_spawnFrame;
    double m_nextTick;
    bool m_ready, m_watching;
    Action<bool>? m_closeTooltipView;

    /// <summary>Belongs to the page, so that the list doesn't clip it.</summary>
    Tooltip? m_tooltip;

    public void Initialize(int topSiblingIndex, ShopController owner, Rect viewport)
    {
        (m_topSiblingIndex, m_owner, m_viewport, m_spawnFrame) = (topSiblingIndex, owner, viewport, Time.Frame);
        Refresh();
    }

    public override void OnCreate() => m_watchButton.Clicked.Add(OnWatchClicked);

    public override void OnEnable()
    {
        ShopAdOffer.Changed += Refresh;
        IAPService.Instance.Purchased += OnPurchased;
        m_nextTick = Time.UnscaledNow + 1;
    }

    public override void OnUpdate()
    {
        if (Time.UnscaledNow >= m_nextTick) Tick();

        // The list is laid out by the second frame.
        if (!ShopAdOfferAnalytics.ShownThisOpening && Time.Frame > m_spawnFrame + 1) ReportIfSeen(becameReady: false);
        if (m_closeTooltipView != null && !m_tooltip!.IsShown) CloseTooltipView();
    }

    public override void OnDisable()
    {
        ShopAdOffer.Changed -= Refresh;
        IAPService.Instance.Purchased -= OnPurchased;
        if (m_tooltip != null) m_tooltip.Hide();
        CloseTooltipView();
    }

    [Callable]
    public void ShowOdds()
    {
        var (rewards, chances) = ShopAdOffer.GetOdds();
        m_tooltip = m_owner.Owner.GetBelow<Tooltip>(includeInactive: true);
        if (rewards.Count == 0 || m_tooltip == null) return;
        m_tooltip.Show(m_tooltipAnchor, rewards, chances.ConvertAll(NumberFormat.Percent));
        CloseTooltipView();
        m_closeTooltipView = ShopAdOfferAnalytics.OpenTooltip();
    }

    void Refresh()
    {
        if (!ShopAdOffer.IsVisible)
        {
            Owner.SetActive(false);
            return;
        }

        m_watchButton.Interactable = m_ready = ShopAdOffer.IsReady;
        m_readyRoot.SetActive(m_ready);
        m_cooldownRoot.SetActive(!m_ready);
        RefreshTimer();
        int last = Owner.Parent!.ChildCount - 1;
        Owner.SiblingIndex = m_ready ? Math.Min(m_topSiblingIndex, last) : last;
    }

    void Tick()
    {
        m_nextTick = Time.UnscaledNow + 1;
        if (ShopAdOffer.IsReady == m_ready)
        {
            RefreshTimer();
            return;
        }

        Refresh();
        if (m_ready && ShopAdOfferAnalytics.ShownThisOpening) ReportIfSeen(becameReady: true);
    }

    void RefreshTimer()
    {
        if (!m_ready) m_timerText.Value = DurationFormat.Clock((long)ShopAdOffer.TimeLeft.TotalSeconds, alwaysShowHours: true);
    }

    void ReportIfSeen(bool becameReady)
    {
        if (!m_owner.ImpressionsArmed || !IsFullyInView()) return;
        var (slot, options) = m_owner.OfferSlot(Owner);
        ShopAdOfferAnalytics.SendShown(becameReady, slot, options);
    }

    bool IsFullyInView()
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        Rect.Of(Owner)!.GetWorldCorners(corners);
        foreach (var corner in corners)
        {
            if (!m_viewport.Area.Grown(1).Contains(m_viewport.Owner.ToLocal(corner).AsVector2())) return false;
        }

        return true;
    }

    void OnWatchClicked()
    {
        if (m_watching) return;
        m_watching = true;
        var (slot, options) = m_owner.OfferSlot(Owner);
        if (ShopAdOffer.TryWatch(slot, options, OnWatchDone)) return;
        m_watching = false;
        UIController.Instance!.ShowWarningText(Loc.Get("_noInternetInfo"));
    }

    void OnWatchDone(bool watched)
    {
        m_watching = false;
        if (this != null && IsActiveAndEnabled) Refresh();
    }

    void OnPurchased(string productId)
    {
        if (this != null) Owner.SetActive(false);
    }

    void CloseTooltipView()
    {
        m_closeTooltipView?.Invoke(false);
        m_closeTooltipView = null;
    }
}
