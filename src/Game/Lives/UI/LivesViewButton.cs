using Core.Events;
using Core.Lives;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>The lives badge of the menu. A tap offers more lives while some are missing.</summary>
public sealed class LivesViewButton : Component, IEventHandler<UnlimitedLivesStartEvent>
{
    const float RefreshSeconds = 0.25f;

    /// <summary>Defaults to the button on the same object.</summary>
    [Authored] Button? m_button;

    [Authored] SceneObject m_secondaryLivesCount = null!;
    [Authored] SceneObject m_plusIcon = null!;
    [Authored] Text m_livesCountText = null!;
    [Authored] Rect? m_flyTarget;
    [Authored] LivesTextView? m_livesTextView;

    TimedAction? m_updater;
    int m_updateHolds;

    [Authored] public SceneObject InfinityIcon { get; set; } = null!;

    /// <summary>Where hearts fly to.</summary>
    public Rect FlyTarget => m_flyTarget != null ? m_flyTarget : Get<Rect>()!;

    public bool UpdatesHeld => m_updateHolds > 0;

    static LifeService Lives => LifeService.Instance;

    public override void OnCreate()
    {
        Service.EventManager.AddListener(this, Priority.VeryLow);
        if (m_button == null) m_button = Get<Button>();
        if (m_button == null) return;
        m_button.Clicked.Add(OnClick);
        m_updater = new TimedAction(Refresh, 0, RefreshSeconds);
    }

    public override void OnEnable()
    {
        Lives.LivesChanged += Refresh;
        m_updater?.ResetToPeriod();
        Refresh();
    }

    public override void OnDisable() => Lives.LivesChanged -= Refresh;

    public override void OnLateUpdate() => m_updater?.Update(TimeUtility.ClampedDeltaTime);

    public override void OnDestroy() => Service.EventManager.RemoveListener(this);

    public void OnEventReceived(ref UnlimitedLivesStartEvent evt) => Refresh();

    /// <summary>Freezes the badge and its timer while a heart is still flying here. Holds nest.</summary>
    public void HoldUpdates()
    {
        m_updateHolds++;
        if (m_livesTextView != null) m_livesTextView.HoldUpdates();
    }

    public void ReleaseUpdates()
    {
        if (!UpdatesHeld) return;
        m_updateHolds--;
        if (m_livesTextView != null) m_livesTextView.ReleaseUpdates();
        Refresh();
    }

    [Callable]
    public void OnClick()
    {
        if (Lives.LivesAreMissing && UIController.Instance != null) UIController.Instance.ShowAddLives(true, fromLivesBadge: true);
    }

    void Refresh()
    {
        if (UpdatesHeld) return;
        InfinityIcon.SetActive(Lives.IsEndless);
        m_secondaryLivesCount.SetActive(!Lives.IsEndless);
        m_plusIcon.SetActive(Lives.LivesAreMissing);
        if (!Lives.IsEndless) m_livesCountText.Value = Lives.Lives.ToString();
    }
}
