/*
 * Keeps one booster's HUD button in step with the BoosterManager. The manager's events trigger a
 * full refresh of badges, highlight and clickability, while OnUpdate handles what no event
 * reports: a manager that appears late, the video offer, clickability and the fading out of the
 * screen overlay. A tap goes to the manager's Toggle, or to the purchase popup when no use is
 * left. Subclasses change what counts as active, how long the screen lingers and when taps are
 * blocked through the virtual members.
 */
using System.Globalization;
using Core.Texts;
using Core.UI;
using DorvoBrumo.Ads;
using Engine.Loop;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.Boosters;

/// <summary>A booster on the HUD: a tap switches it on or off, or offers more of it when none is left.</summary>
public class BoosterButton : Component
{
    const float AdArmPollInterval = 1;

    [Authored] Booster m_booster = null!;
    [Authored] Button m_button = null!;
    [Authored] Image? m_icon;
    [Authored] SceneObject? m_armedHighlight;

    /// <summary>The overlay shown over the level while the booster is active.</summary>
    [Authored] SceneObject? m_screen;

    [Authored] float m_screenOffDelay = 0.75f;

    /// <summary>Takes the manager's colour while the booster is active.</summary>
    [Authored] Image? m_buttonInner;

    [Authored] Feedback? m_toggleFeedback;

    /// <summary>Played instead when a tap cancels the booster.</summary>
    [Authored] Feedback? m_cancelFeedback;

    /// <summary>A mark for designers only: the purchase popup decides whether a video is offered.</summary>
    [Authored] bool m_canGetWithAdds;

    [Authored] Text? m_countText;
    [Authored] SceneObject? m_countObject;
    [Authored] SceneObject? m_purchaseButton;
    [Authored] SceneObject? m_watchAddButton;
    [Authored] SceneObject? m_freeParent;
    [Authored] string m_freeLocKey = "_free";

    /// <summary>The manager that it listens to.</summary>
    BoosterManager? m_manager;

    Color m_innerIdleColor = Color.White;
    float m_screenSecondsLeft;
    /// <summary>
    /// The armed state last passed to OnArmedChanged, so that the hook runs once per change and not
    /// on every refresh.
    /// </summary>
    bool m_lastArmed;
    bool m_warmingUp;
    bool m_isEmpty;
    float m_adArmPollTimer;

    public Booster BoosterDef => m_booster;

    public Image? Icon => m_icon;

    public bool IsArmed => BoosterManager.Instance != null && BoosterManager.Instance.Armed == m_booster;

    protected virtual bool ExtraInteractableBlock => false;

    protected virtual bool BoosterActive => IsArmed;

    protected virtual bool ScreenActive => BoosterActive;

    protected virtual float ScreenLingerSeconds => m_screenOffDelay;

    public override void OnCreate()
    {
        // Must be read before DriveHighlight first writes the colour, or the active colour would
        // be taken for the idle one.
        if (m_buttonInner != null) m_innerIdleColor = m_buttonInner.Color;
        if (m_icon != null && m_booster.Icon != null) m_icon.Sprite = m_booster.Icon;
    }

    public override void OnEnable()
    {
        m_button.Clicked.Add(OnClick);
        TrySubscribe();
        HideScreenNow();
        WriteFreeLabel();
        Refresh();
    }

    public override void OnUpdate()
    {
        // True only in the frame that finds the manager, so this catches up once if the manager
        // didn't exist yet in OnEnable.
        if (TrySubscribe()) Refresh();
        PollAdOffer();
        RefreshInteractable();
        // Warm-up holds the screen and the highlight on; the two calls below would switch them off
        // again for an inactive booster.
        if (m_warmingUp) return;
        DriveScreen();
        DriveHighlight();
    }

    public override void OnDisable()
    {
        m_button.Clicked.Remove(OnClick);
        if (m_manager == null) return;
        m_manager.Changed -= Refresh;
        m_manager.Cancelled -= OnBoosterCancelled;
        // Lets TrySubscribe attach again on the next enable.
        m_manager = null;
    }

    public void BeginWarmUp() => SetWarmingUp(true);

    public void EndWarmUp()
    {
        // An unmatched call would otherwise hide the screen and highlight of an active booster
        // until the next update.
        if (m_warmingUp) SetWarmingUp(false);
    }

    protected virtual void OnArmedChanged(bool armed) { }

    bool TrySubscribe()
    {
        if (m_manager != null || BoosterManager.Instance == null) return false;
        m_manager = BoosterManager.Instance;
        m_manager.Changed += Refresh;
        m_manager.Cancelled += OnBoosterCancelled;
        return true;
    }

    void OnClick()
    {
        var tutorial = TutorialController.Instance;
        if (m_manager == null || tutorial != null && tutorial.IsInputLocked) return;
        // An armed booster skips the check for uses, so it can still be switched off when none is
        // left.
        if (!IsArmed && !m_manager.HasUse(m_booster))
        {
            if (UIController.Instance != null)
                UIController.Instance.ShowPurchaseBooster(true, m_booster, PurchaseBoosterPopup.SourceBoosterButton);
            return;
        }

        if (tutorial != null && tutorial.isTutorialActive) tutorial.HideTutorial();
        bool wasActive = BoosterActive;
        m_manager.Toggle(m_booster);
        // Toggle may leave the state as it was, so feedback plays only on a real change. Switching
        // off prefers the cancel feedback and falls back to the toggle one.
        if (BoosterActive != wasActive) (wasActive ? m_cancelFeedback ?? m_toggleFeedback : m_toggleFeedback)?.Play();
    }

    void OnBoosterCancelled(Booster booster)
    {
        // The event comes for any booster. A cancel drops the screen at once, without the linger
        // that follows a normal end.
        if (booster == m_booster) HideScreenNow();
    }

    void Refresh()
    {
        RefreshBadges();
        if (!m_warmingUp) DriveHighlight();
        if (IsArmed != m_lastArmed) OnArmedChanged(m_lastArmed = IsArmed);
        RefreshInteractable();
    }

    /// <summary>
    /// A booster that can be cancelled stays clickable even while boosters are closed or a subclass
    /// blocks the button; the block only stops switching on.
    /// </summary>
    void RefreshInteractable() => m_button.Interactable =
        m_manager != null && (m_manager.IsCancellable(m_booster) || m_manager.IsOpenForBoosters && !ExtraInteractableBlock);

    void DriveHighlight()
    {
        bool isActive = BoosterActive;
        m_armedHighlight.SetActiveIfPresent(isActive);
        if (m_buttonInner != null && m_manager != null)
            m_buttonInner.Color = isActive ? m_manager.ButtonActiveColor : m_innerIdleColor;
    }

    void DriveScreen()
    {
        bool isActive = ScreenActive;
        // Refilled in each active frame, then run down. With 0.75 s and frames of 0.25 s it goes
        // 0.5, 0.25, 0, and the screen hides in the third inactive frame.
        m_screenSecondsLeft = isActive ? ScreenLingerSeconds : MathF.Max(m_screenSecondsLeft - Time.Delta, 0);
        m_screen.SetActiveIfPresent(isActive || m_screenSecondsLeft > 0);
    }

    void HideScreenNow()
    {
        m_screenSecondsLeft = 0;
        m_screen.SetActiveIfPresent(false);
    }

    void SetWarmingUp(bool isOn)
    {
        m_warmingUp = isOn;
        m_screen.SetActiveIfPresent(isOn);
        m_armedHighlight.SetActiveIfPresent(isOn);
    }

    void WriteFreeLabel()
    {
        if (m_freeParent == null) return;
        string free = Loc.GetOrRaw(m_freeLocKey) ?? "";
        foreach (var label in m_freeParent.GetAllBelow<Text>(includeInactive: true)) label.Value = free;
    }

    /// <summary>Shows one of three: free, how many are left, or how to get more.</summary>
    void RefreshBadges()
    {
        int count = BoosterManager.OwnedCount(m_booster);
        bool isFree = m_manager != null && m_manager.IsFree(m_booster);
        // Free use outranks the count: with 3 owned and a free use, only the free badge shows.
        // This must be set before RefreshOffer, which reads it.
        m_isEmpty = !isFree && count < 1;
        if (m_countText != null) m_countText.Value = count.ToString(CultureInfo.InvariantCulture);
        m_freeParent.SetActiveIfPresent(isFree);
        m_countObject.SetActiveIfPresent(!isFree && !m_isEmpty);
        RefreshOffer();
    }

    void RefreshOffer()
    {
        // The video button takes the place of the purchase button, so an empty booster shows
        // exactly one of them and any other shows neither.
        bool offersVideo = m_isEmpty && BoosterAdForAllFeature.AdAllowedFor(m_booster) && m_booster.AdCooldownRemainingMs <= 0
            && AppLovinMaxService.Instance.RewardedEnabled;
        m_watchAddButton.SetActiveIfPresent(offersVideo);
        m_purchaseButton.SetActiveIfPresent(m_isEmpty && !offersVideo);
    }

    /// <summary>No event tells when the server allows videos, or when their cooldown ends.</summary>
    void PollAdOffer()
    {
        // The timer runs only while the booster is empty, and in unscaled time, so a slowed or
        // paused game doesn't delay the check. It starts at zero, so the first empty frame checks
        // at once.
        if (!m_isEmpty || (m_adArmPollTimer -= Time.UnscaledDelta) > 0) return;
        m_adArmPollTimer = AdArmPollInterval;
        RefreshOffer();
    }
}
