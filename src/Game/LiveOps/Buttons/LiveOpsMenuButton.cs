using Core.Texts;
using Core.UI;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Layout;
using Engine.UI.Widgets;

namespace Core.LiveOps;

/// <summary>
/// A feature's button in the menu, on the root of a template derived from features/live-ops/MenuButton. It ticks and polls its
/// feature every frame, even while hidden, so the polled members must not allocate.
/// </summary>
public abstract class LiveOpsMenuButton<T> : Component, ILiveOpsPrioritizedButton, IEventCollectButton, IPointerDown
    where T : Service<T>, ILiveOpsFeature
{
    [Authored] SceneObject m_activeView = null!;
    [Authored] SceneObject m_deactiveView = null!;
    [Authored] Text m_unlockLevelText = null!;
    [Authored] CountdownView m_countdownText = null!;
    [Authored] Text m_captionText = null!;
    [Authored] SceneObject m_claimBadge = null!;
    [Authored] Text m_claimCountText = null!;

    /// <summary>The string key of the message for a tap while locked; its variables are "n" and the Turkish "suffix".</summary>
    [Authored] string m_unlockWarningKey = "live_ops.unlocks_at_level";

    /// <summary>Set back to 0 by every collect.</summary>
    [Authored] IntVariable? m_rewardVariable;

    int m_shownCount;

    public MenuButtonFace Face { get; private set; }

    public ILiveOpsButtonPriority? PrioritySource => Feature;

    protected static T Feature => Service<T>.Instance;

    protected static UIController Hub => UIController.Instance!;

    protected EventIconBurst Burst => Get<EventIconBurst>()!;

    protected virtual bool IsPackReady => LiveOpsAssetService.IsReady(Feature.FeatureKey);

    /// <summary>What a tap opens now. It gets ready between the press and the release.</summary>
    protected abstract ScreenSlot Opens { get; }

    /// <summary>Something of an ended round waits for the player.</summary>
    protected virtual bool HasResult => false;

    /// <summary>The number on the badge; none is shown for 0.</summary>
    protected virtual int BadgeCount => 0;

    protected virtual long ShownRemainingMs => Feature.RemainingMs;

    /// <summary>Shown on the plate instead of the countdown.</summary>
    protected virtual string? Caption => null;

    /// <summary>The points from the last won level; this many icons fly into the button.</summary>
    protected virtual int PointsToCollect => 0;

    protected virtual string LockedWarning =>
        Loc.Get(m_unlockWarningKey, ("n", Feature.UnlockLevel), ("suffix", TurkishNumberSuffix.Dative(Feature.UnlockLevel)));

    public override void OnCreate()
    {
        Get<Button>()!.Clicked.Add(Open);
        ShowFace(MenuButtonFace.Hidden);
    }

    public override void OnEnable()
    {
        EventCollectButtons.Register(this);
        Refresh();
    }

    public override void OnUpdate() => Refresh();

    public override void OnDisable() => EventCollectButtons.Unregister(this);

    public void Refresh()
    {
        Feature.Tick();
        var face = Feature.IsFeatureEnabled && IsPackReady ? ChooseFace() : MenuButtonFace.Hidden;
        if (face != Face) ShowFace(face);
        if (face == MenuButtonFace.Locked) m_unlockLevelText.Value = Loc.LevelHeader(Feature.UnlockLevel);
        else if (face != MenuButtonFace.Hidden) ShowRound();
        OnRefreshed();
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (Face is MenuButtonFace.Active or MenuButtonFace.Result && UIController.Instance != null) Opens.Prepare();
    }

    public void Open()
    {
        if (UIController.Instance == null || !Feature.IsFeatureEnabled) return;
        if (!Feature.IsUnlocked) OnTappedWhileLocked();
        else if (IsPackReady || LiveOpsAssetService.CheckReadyOrWarn(Feature.FeatureKey)) OnTapped();
        else OnTappedWithoutPack();
    }

    public virtual bool WillBlockInput() => false;

    public virtual async Promise PlayLevelWinCollectAsync()
    {
        Refresh();
        int points = Face is MenuButtonFace.Active or MenuButtonFace.Result ? PointsToCollect : 0;
        if (points < 1) return;
        if (MenuIconSlider.IsCollectTargetShown(Owner)) await LevelWinCollectSequence.WatchAsync(Burst.PlayAsync(points));
        if (m_rewardVariable != null) m_rewardVariable.Value = 0;
        OnCollected();
    }

    /// <summary>Called only while the feature is enabled and its pack is available.</summary>
    protected virtual MenuButtonFace ChooseFace()
    {
        if (!Feature.IsUnlocked)
            return LiveOpsUnlockQueue.IsNextToUnlock(Feature) ? MenuButtonFace.Locked : MenuButtonFace.Hidden;
        return Feature.HasActiveEvent ? MenuButtonFace.Active : HasResult ? MenuButtonFace.Result : MenuButtonFace.Hidden;
    }

    /// <summary>
    /// Called on a tap while the feature is unlocked and its pack is available. Override it for taps that do something else.
    /// </summary>
    protected virtual void OnTapped() => Opens.Show();

    protected virtual void OnTappedWhileLocked() => Hub.ShowWarningText(LockedWarning);

    /// <summary>Called after the warning that the pack is missing.</summary>
    protected virtual void OnTappedWithoutPack() { }

    /// <summary>Override to refresh what only this button shows.</summary>
    protected virtual void OnRefreshed() { }

    /// <summary>The icons of a won level have landed, or were skipped since the button is scrolled out of sight.</summary>
    protected virtual void OnCollected() { }

    void ShowFace(MenuButtonFace face)
    {
        // The other buttons of the column move up or down for it.
        if (Owner.Parent != null) PastLook.Keep(Owner.Parent);
        Face = face;
        bool isShown = face != MenuButtonFace.Hidden;
        m_activeView.SetActive(face is MenuButtonFace.Active or MenuButtonFace.Result);
        m_deactiveView.SetActive(face == MenuButtonFace.Locked);
        var group = Owner.GetOrAdd<CanvasGroup>();
        (group.Alpha, group.Interactable, group.BlocksTouches) = (isShown ? 1 : 0, isShown, isShown);
        Owner.GetOrAdd<LayoutElement>().IgnoreLayout = !isShown;
        if (isShown) Canvases.DrawWhenRead(Owner);
    }

    void ShowRound()
    {
        string? caption = Caption;
        m_captionText.Owner.SetActive(caption != null);
        m_countdownText.Owner.SetActive(caption == null);
        if (caption != null) m_captionText.Value = caption;
        else m_countdownText.ShowRemaining(Face == MenuButtonFace.Active ? ShownRemainingMs : 0);

        int count = BadgeCount;
        m_claimBadge.SetActive(count > 0);
        if (count > 0 && count != m_shownCount) m_claimCountText.Value = $"{m_shownCount = count}";
    }
}
