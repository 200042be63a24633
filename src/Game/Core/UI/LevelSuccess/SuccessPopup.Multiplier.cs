/*
 * Pays extra coins for a rewarded ad watched from the result of a won level. OfferMultiplier
 * chooses triple, double or no offer when the popup opens and dresses the button to match.
 * Multiply later turns the stored choice into a multiplier and starts MultiplyAsync, whose
 * OnEarned callback settles the coins through Pay. While the ad runs, m_rewardedInProgress keeps
 * TakesTaps false, which blocks both this button and Continue. The payment doesn't depend on the
 * popup still being open, but the animation after it does.
 */
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using Core.Texts;
using DorvoBrumo.Ads;
using Engine.Drawing;
using Engine.UI;

namespace Core.UI;

/// <summary>The video that doubles the level's coins or, once a day, triples them.</summary>
public sealed partial class SuccessPopup
{
    public const string TripleRewardCountdownKey = "SuccessTripleReward";

    /// <summary>
    /// 24 hours in milliseconds, running from the payout and not from midnight.
    /// </summary>
    const long TripleRewardCooldownMs = 86_400_000;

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

    /// <summary>
    /// The offer is stored at opening and read at the tap, so the multiplier paid is the one the
    /// button showed.
    /// </summary>
    bool m_rewardedInProgress, m_tripleRewardOffered;

    /// <summary>
    /// Until the countdown data has loaded, a running countdown can't be told from none, so the
    /// triple is held back.
    /// </summary>
    static bool IsTripleRewardAvailable => CountdownService.Instance.DataLoaded
        && !CountdownService.Instance.CountdownExists(TripleRewardCountdownKey);

    static int LastReward => LevelController.Instance != null ? LevelController.Instance.LastReward : 0;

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
    static void Pay(LevelController? level, int multiplier, Reward extra, string? gameGuid)
    {
        // Stays open until the method returns, so the coins and the start of the countdown fall
        // within one step.
        using var step = GlobalSave.BeginStep();
        if (level == null)
        {
            EconomyService.Instance.Grant([extra], EconomyTransaction.For("level_end_ad", PaymentMethod.Ad)
                .WithSourceId(PlacementOf(multiplier)).WithGameGuid(gameGuid).WithAnnouncement(AnnouncementSource.None));
        }
        else if (multiplier == 3) level.GiveTripleReward();
        else level.GiveDoubleReward();

        // Starts only on payment: a triple that was offered but not earned can be offered again.
        if (multiplier == 3)
            CountdownService.Instance.StartCountdown(TripleRewardCountdownKey, TripleRewardCooldownMs, isPersistent: true);
    }

    void OfferMultiplier(int level)
    {
        bool hasAds = AppLovinMaxService.Instance.RewardedEnabled;
        bool mayDouble = hasAds && LevelSuccessX2Feature.Enabled && level >= LevelSuccessX2Feature.UnlockLevel;
        // Triple takes precedence; while its countdown runs, the button falls back to double, or
        // is hidden if that isn't allowed either.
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
        // Must agree with the extra reward in MultiplyAsync: for 50 coins, "+100" when tripled and
        // "+50" when doubled.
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
        // Captured before the ad, since the level, the popup's showing and the last reward may all
        // differ once it ends.
        var (level, showing, coins) = (LevelController.Instance, Showing, LastReward);
        string? gameGuid = level != null ? level.LastGameGuid : null;
        var extra = new Reward(GameResourceType.Coin, (multiplier - 1L) * coins);
        bool isPaid = false;
        m_rewardedInProgress = true;
        await hub.WatchRewardedAdAsync(PlacementOf(multiplier), [extra], OnEarned, gameGuid: gameGuid);
        // After a reopening, OnOpen has already reset the flag, and it may now guard an ad of the
        // new showing.
        if (showing == Showing) m_rewardedInProgress = false;
        if (!isPaid || !IsStillShowing(showing)) return;
        m_tripleRewardOffered = false;
        m_doubleRewardButton.SetActive(false);
        m_rewardMultiplierAnimator.Play(coins, multiplier);

        void OnEarned()
        {
            // Without coins nothing is paid, no countdown starts, and the button stays because
            // isPaid remains false.
            if (coins <= 0) return;
            Pay(level, multiplier, extra, gameGuid);
            isPaid = true;
        }
    }
}
