using Core.Events;
using Core.Gameplay;
using DorvoBrumo.Ads;
using Engine.Animation;
using Engine.Drawing;
using Engine.UI;
using Foundation.Rendering;

namespace Core.UI;

/// <summary>
/// The celebration over a won level: confetti at once, then the logo, then, where an experiment asks for it, an ad behind a fade
/// to black. A run always hands over to the success popup, even if it was hidden meanwhile.
/// </summary>
public sealed class LevelCompletedAnimationPopup : Popup, IEventHandler<LevelSuccessEarlyEvent>
{
    [Authored] SceneObject m_logo = null!;
    [Authored] ParticleSystem[] m_confettiParticles = [];
    [Authored] Image? m_adFadeOverlay;

    /// <summary>The backdrop of the success popup, which covers the level before that popup takes its place.</summary>
    [Authored] Image m_backdrop = null!;

    [Authored] float m_backdropFadeSeconds = 0.25f;

    /// <summary>Seconds from the fall of the last toy, which stays in view until then.</summary>
    [Authored] float m_logoDelay = 0.45f;

    /// <summary>Seconds for which the logo is shown. Its clip plays faster where that is shorter than the clip.</summary>
    [Authored] float m_ordinaryLogoSeconds = 1.5f;

    [Authored] float m_hardLogoSeconds = 2.4f;

    /// <summary>Seconds from the logo until a tap skips the cheer. A tap before that was meant as a shot.</summary>
    [Authored] float m_inputBlockerDuration = 0.15f;

    [Authored] float m_skipFadeSeconds = 0.15f;
    [Authored] float m_adFadeSeconds = 0.3f;

    /// <summary>How much earlier the cheer ends when an ad follows.</summary>
    [Authored] float m_adFadeLeadSeconds = 1;

    FPSRequestHandle m_fpsHandle;
    bool m_exited, m_canSkip;

    /// <summary>This popup decides on the won level's interstitial, so Continue shows none.</summary>
    bool m_interstitialOwnedHere;

    public override void OnCreate() => Service.EventManager.AddListener(this);

    public override void OnDestroy() => Service.EventManager.RemoveListener(this);

    public void OnEventReceived(ref LevelSuccessEarlyEvent evt) => m_canSkip = false;

    [Callable]
    public void Skip()
    {
        if (!m_canSkip) return;
        m_canSkip = false;
        SkipAsync(Showing).Forget();
    }

    protected override void OnOpen()
    {
        m_exited = m_canSkip = false;
        m_backdrop.SetAlpha(0);
        if (m_adFadeOverlay != null) m_adFadeOverlay.SetAlpha(0).Owner.SetActive(false);
        m_interstitialOwnedHere = InterstitialBeforeWellDoneFeature.Enabled;
        RunAsync(Showing).Forget();
        if (UIController.Instance != null) UIController.Instance.LevelSuccessUI.Prepare();
        m_fpsHandle = AdaptiveFPSService.Instance.AddFPSRequester(this, FPSMode.UltraHigh);
    }

    protected override void OnClosed()
    {
        m_fpsHandle.Dispose();
        m_fpsHandle = default;
    }

    /// <summary>The level that an ad is due after, if one is.</summary>
    static (int Level, LevelDifficulty Difficulty)? DecideAd()
    {
        var level = LevelController.Instance;
        if (level == null) return null;
        var (number, difficulty) = (level.CompletedLevel, level.CurrentDifficulty);
        return AppLovinMaxService.Instance.CanShowLevelCompletedInterstitial(number, difficulty, level.LastGameGuid)
            ? (number, difficulty)
            : null;
    }

    bool IsCurrent(int run) => this != null && !m_exited && run == Showing;

    async Promise RunAsync(int run)
    {
        try
        {
            var ad = m_interstitialOwnedHere ? DecideAd() : null;
            foreach (var confetti in m_confettiParticles) confetti.Play();
            await Promise.Wait(m_logoDelay);
            if (!IsCurrent(run)) return;

            float seconds = ShowLogo();
            if (ad == null) UnlockSkipAsync(run).Forget();
            await Promise.Wait(MathF.Max(0, seconds - (ad != null ? m_adFadeLeadSeconds : m_backdropFadeSeconds)));
            if (!IsCurrent(run)) return;
            if (ad is var (level, difficulty)) await ShowInterstitialAsync(run, level, difficulty);
            else await m_backdrop.JTAlpha(1, m_backdropFadeSeconds, JTEase.InQuad);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }

        if (IsCurrent(run)) Exit();
    }

    /// <returns>For how long it is shown.</returns>
    float ShowLogo()
    {
        var level = LevelController.Instance;
        bool isOrdinary = level == null || level.CurrentDifficulty == LevelDifficulty.Normal;
        float seconds = isOrdinary ? m_ordinaryLogoSeconds : m_hardLogoSeconds;
        var player = m_logo.Get<ClipPlayer>();

        // The stars are still on from the last win, and would all chime at once.
        if (player != null && player.Clip != null) player.Show(player.Clip, 0);
        m_logo.GetOrAdd<CanvasGroup>().Alpha = 1;
        m_logo.SetActive(true);
        if (player != null && player.Clip != null) player.Speed = player.Clip.Length / seconds;
        return seconds;
    }

    async Promise UnlockSkipAsync(int run)
    {
        await Promise.Wait(m_inputBlockerDuration);
        if (IsCurrent(run)) m_canSkip = true;
    }

    async Promise SkipAsync(int run)
    {
        _ = m_logo.GetOrAdd<CanvasGroup>().JTAlpha(0, m_skipFadeSeconds, JTEase.InQuad);
        await m_backdrop.JTAlpha(1, m_skipFadeSeconds, JTEase.OutQuad);
        if (IsCurrent(run)) Exit();
    }

    async Promise ShowInterstitialAsync(int run, int level, LevelDifficulty difficulty)
    {
        if (m_adFadeOverlay != null)
        {
            m_adFadeOverlay.Owner.SetActive(true);
            await m_adFadeOverlay.JTAlpha(1, m_adFadeSeconds, JTEase.Linear);
        }

        if (!IsCurrent(run)) return;
        bool isClosed = false;
        AppLovinMaxService.Instance.OnLevelCompleted(level, difficulty, () => isClosed = true, null);
        await Promise.WaitUntil(() => isClosed || !IsCurrent(run));
    }

    void Exit()
    {
        if (m_exited) return;
        m_exited = true;
        foreach (var confetti in m_confettiParticles) confetti.Stop(clear: true);
        CloseAtOnce(); // the success popup has the same backdrop
        m_logo.SetActive(false);
        if (UIController.Instance != null) UIController.Instance.ShowWellDone(interstitialOnContinue: !m_interstitialOwnedHere);
        int completed = LevelController.Instance != null ? LevelController.Instance.CompletedLevel : PlayerLevel.Value;
        Service.EventManager.SendEvent(new LevelSuccessEvent(completed));
    }
}
