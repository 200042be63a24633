using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using Core.Texts;
using DorvoBrumo.Ads;
using Engine.Animation;
using Engine.Drawing;
using Engine.Loop;
using Engine.UI;
using Foundation.Rendering;

namespace Core.UI;

/// <summary>
/// The result of a won level: the mascot, the coins that were paid, the progress towards the next toy, and Continue.
/// </summary>
public sealed class SuccessPopup : Popup
{
    public const string TripleRewardCountdownKey = "SuccessTripleReward";
    const long TripleRewardCooldownMs = 86_400_000;

    [Authored] Text m_title = null!;
    [Authored] Text m_rewardAmountText = null!;
    [Authored] Image m_dimOverlay = null!;
    [Authored] Animator m_mascot = null!;
    [Authored] ItemUnlockView m_itemUnlockView = null!;

    /// <summary>Flies the coins into the popup's own counter on the first levels, after which no menu is seen.</summary>
    [Authored] RewardCoinCollector m_coinCollector = null!;

    [Authored] SceneObject m_coinSource = null!;
    [Authored] float m_coinFlightDelay = 0.7f;

    [Authored] float m_contentFadeSeconds = 0.16f;

    /// <summary>Input is locked this long, so that a tap meant to skip the celebration doesn't press a button.</summary>
    [Authored] float m_inputLockSeconds = 0.25f;

    [Authored] RewardMultiplierAnimator m_rewardMultiplierAnimator = null!;
    [Authored] SceneObject m_doubleRewardButton = null!;
    [Authored] SceneObject? m_doubleRewardVisual;
    [Authored] SceneObject? m_defaultFrameVisual;
    [Authored] SceneObject? m_tripleRewardVisual;
    [Authored] SceneObject? m_limitedTimeFrameVisual;
    [Authored] SceneObject? m_tripleRewardButtonLight;
    [Authored] SceneObject? m_tripleRewardParticleParent;
    [Authored] float m_tripleRewardParticleDelay = 0.3f;
    [Authored] Image? m_buttonInnerImage;
    [Authored] Sprite? m_doubleRewardInnerSprite;
    [Authored] Sprite? m_tripleRewardInnerSprite;

    /// <summary>Says how many coins the video adds.</summary>
    [Authored] Text? m_extraCoinsText;

    /// <summary>What events show of their progress: the file "success-progress" in the event's folder.</summary>
    [Authored] List<SceneObject> m_eventViews = [];

    [Authored] SceneObject m_eventViewParent = null!;

    readonly List<CanvasGroup> m_fadedForReveal = [];
    FPSRequestHandle m_fpsHandle;
    TweenHandle m_dimFade;
    double m_inputUnlockTime;
    float m_dimOverlayAuthoredAlpha;
    bool m_continueClicked;
    bool m_rewardedInProgress, m_tripleRewardOffered;

    bool TakesTaps => Time.UnscaledNow >= m_inputUnlockTime && !m_rewardedInProgress && !m_continueClicked;

    static bool IsTripleRewardAvailable => CountdownService.Instance.DataLoaded
        && !CountdownService.Instance.CountdownExists(TripleRewardCountdownKey);

    static int LastReward => LevelController.Instance != null ? LevelController.Instance.LastReward : 0;

    public override void OnCreate()
    {
        m_dimOverlayAuthoredAlpha = m_dimOverlay.Color.A;
        foreach (var view in m_eventViews) view.Clone(m_eventViewParent);
    }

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
    public void PlayExit() => m_mascot.Play("exit");

    /// <summary>Fades everything but the dim backdrop, behind which the menu comes back.</summary>
    public void PrepareReveal()
    {
        if (Owner.TryGet(out ClipPlayer? clips)) clips.Stop();
        foreach (var child in Owner.Children)
        {
            if (child == m_dimOverlay.Owner || !child.ActiveSelf) continue;
            var group = child.GetOrAdd<CanvasGroup>();
            group.JTAlpha(0, m_contentFadeSeconds, JTEase.InQuad);
            m_fadedForReveal.Add(group);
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
        bool isLast = level != null && LevelProgression.IsLastNewLevel(level.CompletedLevel);
        m_title.Value = Loc.Get(isLast ? "success.title.last_level" : "success.title");
        m_rewardMultiplierAnimator.ResetVisuals();
        m_itemUnlockView.UpdateItemUnlockProgress();
        OfferMultiplier(level != null ? level.CompletedLevel : 0);
        FlyCoinsAsync(level, Showing).Forget();
        if (UIController.Instance != null && level != null) UIController.Instance.PrepareContinue(level.CompletedLevel);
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
        foreach (var group in m_fadedForReveal) group.Alpha = 1;
        m_fadedForReveal.Clear();
        m_dimFade.Kill();
        m_dimOverlay.SetAlpha(m_dimOverlayAuthoredAlpha);
    }

    async Promise FlyCoinsAsync(LevelController? level, int showing)
    {
        var (hub, counter) = (UIController.Instance, m_coinCollector.CoinView);
        if (counter == null) return;
        int coins = level != null && hub != null && level.CompletedLevel <= hub.ShowPlayPopupAfterLevelLimit ? level.LastReward : 0;
        counter.Owner.SetActive(coins > 0);
        if (coins <= 0) return;
        using (m_coinCollector.HoldBack(coins)) await Promise.Wait(m_coinFlightDelay);
        if (IsStillShowing(showing)) await m_coinCollector.PlayFromAsync(coins, m_coinSource);
    }

    /// <summary>Plays the video that doubles the level's coins or, once a day, triples them.</summary>
    [Callable]
    public void Multiply()
    {
        var hub = UIController.Instance;
        if (!TakesTaps || hub == null) return;
        int multiplier = m_tripleRewardOffered ? 3 : 2;
        if (hub.RequireRewardedAd(PlacementOf(multiplier))) MultiplyAsync(hub, multiplier).Forget();
    }

    static string PlacementOf(int multiplier) => multiplier == 3 ? "3x_level_reward" : "2x_level_reward";

    /// <summary>The coins were earned, so they are paid also when the level is gone by now.</summary>
    static void Pay(LevelController level, int multiplier)
    {
        if (multiplier == 3)
        {
            level.GiveTripleReward();
            CountdownService.Instance.StartCountdown(TripleRewardCountdownKey, TripleRewardCooldownMs, isPersistent: true);
        }
        else level.GiveDoubleReward();
    }

    void OfferMultiplier(int level)
    {
        bool hasAds = AppLovinMaxService.Instance.RewardedEnabled;
        bool mayDouble = hasAds && LevelSuccessX2Feature.Enabled && level >= LevelSuccessX2Feature.UnlockLevel;
        bool triple = m_tripleRewardOffered =
            hasAds && LevelSuccessX3Feature.Enabled && level >= LevelSuccessX3Feature.UnlockLevel && IsTripleRewardAvailable;

        m_doubleRewardButton.SetActive(triple || mayDouble);
        m_tripleRewardVisual.SetActiveIfPresent(triple);
        m_limitedTimeFrameVisual.SetActiveIfPresent(triple);
        m_tripleRewardButtonLight.SetActiveIfPresent(triple);
        m_doubleRewardVisual.SetActiveIfPresent(!triple);
        m_defaultFrameVisual.SetActiveIfPresent(!triple);
        m_tripleRewardParticleParent.SetActiveIfPresent(false);
        var face = triple ? m_tripleRewardInnerSprite : m_doubleRewardInnerSprite;
        if (m_buttonInnerImage != null && face != null) m_buttonInnerImage.Sprite = face;
        if (m_extraCoinsText != null) m_extraCoinsText.Value = "+" + NumberFormat.Grouped(LastReward * (triple ? 2L : 1));
        if (triple) ShowTripleParticlesAsync(Showing).Forget();
    }

    async Promise ShowTripleParticlesAsync(int showing)
    {
        await Promise.Wait(m_tripleRewardParticleDelay);
        if (IsStillShowing(showing)) m_tripleRewardParticleParent.SetActiveIfPresent(true);
    }

    async Promise MultiplyAsync(UIController hub, int multiplier)
    {
        var (level, showing, coins) = (LevelController.Instance, Showing, LastReward);
        string? gameGuid = level != null ? level.LastGameGuid : null;
        var extra = new Reward(GameResourceType.Coin, (multiplier - 1L) * coins);
        bool isPaid = false;
        m_rewardedInProgress = true;
        await hub.WatchRewardedAdAsync(PlacementOf(multiplier), [extra], OnEarned, gameGuid: gameGuid);
        if (showing == Showing) m_rewardedInProgress = false;
        if (!isPaid || !IsStillShowing(showing)) return;
        m_tripleRewardOffered = false;
        m_doubleRewardButton.SetActive(false);
        m_rewardMultiplierAnimator.Play(coins, multiplier);

        void OnEarned()
        {
            if (coins <= 0) return;
            Pay(level!, multiplier);
            isPaid = true;
        }
    }
}
