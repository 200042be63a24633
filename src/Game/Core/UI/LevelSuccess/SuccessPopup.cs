using Core.Gameplay;
using Core.LiveOps.DartNight;
using Core.Texts;
using Engine.Animation;
using Engine.Loop;
using Engine.UI;
using Foundation.Rendering;

namespace Core.UI;

/// <summary>
/// The result of a won level: the mascot, the coins that were paid, the progress towards the next toy, and Continue.
/// </summary>
public sealed partial class SuccessPopup : Popup
{
    const string EnterAnimation = "enter", IdleAnimation = "idle", ExitAnimation = "exit";

    readonly List<SceneObject> m_hiddenForReveal = [];

    [Authored] Text m_rewardAmountText = null!;
    [Authored] Image m_dimOverlay = null!;
    [Authored] SkeletonPlayer m_mascot = null!;
    [Authored] ItemUnlockView m_itemUnlockView = null!;
    [Authored] SceneObject? m_dartNightReward;
    [Authored] Text? m_dartNightAmountText;

    /// <summary>Flies the coins into the popup's own counter on the first levels, after which no menu is seen.</summary>
    [Authored] RewardCoinCollector m_coinCollector = null!;

    [Authored] SceneObject m_coinSource = null!;
    [Authored] float m_coinFlightDelay = 0.7f;

    /// <summary>Input is locked this long, so that a tap meant to skip the celebration doesn't press a button.</summary>
    [Authored] float m_inputLockSeconds = 0.25f;

    FPSRequestHandle m_fpsHandle;
    TweenHandle m_dimFade;
    double m_inputUnlockTime;
    float m_dimOverlayAuthoredAlpha;
    bool m_continueClicked;

    bool TakesTaps => Time.UnscaledNow >= m_inputUnlockTime && !m_rewardedInProgress && !m_continueClicked;

    public override void OnCreate() => m_dimOverlayAuthoredAlpha = m_dimOverlay.Color.A;

    [Callable]
    public void Continue()
    {
        if (!TakesTaps || UIController.Instance == null) return;
        m_continueClicked = true;
        try
        {
            UIController.Instance.OnSuccessContinueClicked();
        }
        catch (Exception exception)
        {
            m_continueClicked = false;
            Log.Exception(exception, this);
        }
    }

    [Callable]
    public void PlayExit() => m_mascot.Play(ExitAnimation);

    /// <summary>Hides everything but the dim backdrop, behind which the menu comes back.</summary>
    public void PrepareReveal()
    {
        if (Owner.TryGet(out ClipPlayer? clips)) clips.Stop();
        foreach (var child in Owner.Children)
        {
            if (child == m_dimOverlay.Owner || !child.ActiveSelf) continue;
            child.SetActive(false);
            m_hiddenForReveal.Add(child);
        }
    }

    public Promise FadeOutDimAsync(float duration)
    {
        m_dimFade = m_dimOverlay.JTAlpha(0, duration, JTEase.Linear);
        return Promise.Wait(duration);
    }

    protected override void OnOpen()
    {
        RestoreAfterReveal();
        m_rewardedInProgress = m_continueClicked = false;
        m_inputUnlockTime = Time.UnscaledNow + m_inputLockSeconds;
        var level = LevelController.Instance;
        if (level != null) m_rewardAmountText.Value = NumberFormat.Grouped(level.LastReward);
        m_rewardMultiplierAnimator.ResetVisuals();
        m_itemUnlockView.UpdateItemUnlockProgress();
        UpdateDartNightRow();
        OfferMultiplier(level != null ? level.CompletedLevel : 0);
        m_mascot.Play(EnterAnimation);
        m_mascot.Queue(IdleAnimation, loops: true);
        FlyCoinsAsync(level, Showing).Forget();
        m_fpsHandle = AdaptiveFPSService.Instance.AddFPSRequester(this, FPSMode.UltraHigh);
    }

    protected override void OnClosed()
    {
        m_fpsHandle.Dispose();
        m_fpsHandle = default;
        m_tripleRewardParticleParent.SetActiveIfPresent(false);
    }

    void RestoreAfterReveal()
    {
        foreach (var child in m_hiddenForReveal) child.SetActiveIfPresent(true);
        m_hiddenForReveal.Clear();
        m_dimFade.Kill();
        m_dimOverlay.SetAlpha(m_dimOverlayAuthoredAlpha);
    }

    /// <summary>The row stays hidden: the darts are shown when they fly to their button in the menu.</summary>
    void UpdateDartNightRow()
    {
        if (m_dartNightReward == null) return;
        m_dartNightReward.SetActive(false);
        int points = DartNightService.Instance.LastWinPoints;
        if (points > 0 && m_dartNightAmountText != null) m_dartNightAmountText.Value = $"{points}";
    }

    async Promise FlyCoinsAsync(LevelController? level, int showing)
    {
        var (hub, counter) = (UIController.Instance, m_coinCollector.CoinView);
        if (counter == null) return;
        int coins = level != null && hub != null && level.CompletedLevel <= hub.ShowPlayPopupAfterLevelLimit ? level.LastReward : 0;
        counter.Owner.SetActive(coins > 0);
        if (coins <= 0) return;
        m_coinCollector.HoldBack(coins);
        await Promise.Wait(m_coinFlightDelay);
        if (IsStillShowing(showing)) await m_coinCollector.PlayFromAsync(coins, m_coinSource);
    }
}
