using System.Numerics;
using Core.Economy;
using Core.Gameplay;
using Core.LiveOps;
using Core.Shop.Data;
using DorvoBrumo.Backend.Save;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.UI;

/// <summary>
/// Animates coins that were already paid flying into a counter, which counts them up as they land. One animation runs at a time.
/// Until they fly or are revealed, it keeps coins out of all counters.
/// </summary>
public sealed class RewardCoinCollector : Component, ITemplateUser, IPlayerSaveReloadable
{
    /// <summary>Seconds after which the counter is checked although the balance is the same.</summary>
    const float CheckInterval = 1;

    [Authored] PoolObject? m_coinTemplate;
    [Authored] CoinView? m_coinView;

    /// <summary>False for a collector that serves the counter of one screen only.</summary>
    [Authored] bool m_isMenuCollector = true;

    [Authored] int m_coinCount = 8;

    /// <summary>Where coins appear that have no source.</summary>
    [Authored] Vector2 m_spawnCenter = new(0, -120);

    [Authored] Vector2 m_spawnBox = new(360, 300);
    [Authored] float m_spawnInterval = 0.05f;
    [Authored] float m_scaleUpTarget = 1.1f;
    [Authored] float m_scaleUpDuration = 0.27f;
    [Authored] float m_moveDuration = 0.65f;
    [Authored] float m_scaleDownTarget = 0.85f;
    [Authored] float m_scaleDownDuration = 0.3f;

    /// <summary>Range of the sideways swing; all coins of a play share one value.</summary>
    [Authored] float m_pathCurveMin = 150;

    [Authored] float m_pathCurveMax = 350;

    /// <summary>Height of the first control point over the start: coins dip before they rise.</summary>
    [Authored] float m_startBackY = -1000;

    [Authored] EaseSelector m_moveEase = JTEase.OutCubic;
    [Authored] ParticleSystem? m_collectVfx;
    [Authored] int m_vfxParticlesPerCoin = 10;
    [Authored] Feedback? m_firstCoinHitUIFeedback;

    /// <summary>Seconds in which flying coins turn to another counter, such as the shop's.</summary>
    [Authored] float m_turnSeconds = 0.25f;

    static readonly List<CoinHold> s_holds = [];

    /// <summary>What the counters would show without the holds, when these were last taken off it.</summary>
    static int s_heldBalance;

    List<ICoinReveal>? m_reveals;
    int m_checkedBalance;
    double m_nextCheck;

    /// <summary>Where coins land, and where they did before another counter covered that one or made way for it.</summary>
    CoinView? m_target, m_formerTarget;

    /// <summary>How far flying coins have turned to the new target, from 0 to 1.</summary>
    float m_turn = 1;

    /// <summary>Of the coins that <see cref="PendingReward"/> counts.</summary>
    CoinHold? m_pendingHold;

    bool m_landsNow;

    /// <summary>The collector of the menu's counter.</summary>
    public static RewardCoinCollector? Instance { get; private set; }

    /// <summary>Coins of a won level that wait for the menu to be shown.</summary>
    public static int PendingReward { get; set; }

    public static bool HasPending => PendingReward > 0;

    public bool IsPlaying { get; private set; }

    public CoinView? CoinView => m_coinView;

    SceneObject? ITemplateUser.Template => m_coinTemplate != null ? m_coinTemplate.Owner : null;

    /// <summary>Coins don't fly to a counter that nobody sees.</summary>
    CoinView? SeenCounter =>
        m_isMenuCollector ? CoinView.Seen : m_coinView != null && m_coinView.IsActiveAndEnabled ? m_coinView : null;

    public override void OnCreate()
    {
        if (m_isMenuCollector) Instance = this;
    }

    public override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
    }

    /// <summary>Checks again: the balance may have been replaced before the records of what is still to be revealed.</summary>
    public void OnPlayerSaveReset() => m_nextCheck = 0;

    public override void OnLateUpdate()
    {
        if (m_coinView == null) return;
        if (m_coinView.CoinValue != m_checkedBalance || Time.UnscaledNow >= m_nextCheck) LeaveOutUnrevealed();
        if (s_holds.Count > 0 && m_coinView.ShownBalance != s_heldBalance) ShowHeld();
        m_turn = Mathx.MoveTowards(m_turn, 1, Time.Delta / m_turnSeconds);
        FindTarget();
    }

    /// <summary>
    /// Call when coins have become unrevealed: some are granted between a frame's last update and its drawing, and would be seen for
    /// that frame.
    /// </summary>
    public static void LeaveOutAtOnce()
    {
        if (Instance != null) Instance.LeaveOutUnrevealed();
    }

    /// <summary>Holds the counter at the balance minus the pending coins, so that they can count it up.</summary>
    public static void HoldPendingDisplay()
    {
        if (Instance == null) return;
        Instance.m_pendingHold?.Dispose();
        Instance.m_pendingHold = HasPending ? Instance.HoldBack(PendingReward) : null;
    }

    /// <summary>Holds the counters for the coins among these rewards; null if there are none.</summary>
    public static CoinHold? HoldBack(IEnumerable<Reward> rewards) =>
        Reward.Total(rewards, GameResourceType.Coin) is > 0 and var coins && Instance != null
            ? Instance.HoldBack(int.CreateSaturating(coins))
            : null;

    /// <summary>
    /// Holds the counters at the balance minus these coins, until the handle is disposed of. To be done right before they fly, since a
    /// flight holds it by itself. Several holds add up: a purchase may be revealed over another popup whose coins are yet to fly.
    /// </summary>
    public CoinHold HoldBack(int coins)
    {
        var hold = new CoinHold(this, coins);
        s_holds.Add(hold);
        LeaveOutUnrevealed();
        ShowHeld();
        return hold;
    }

    public Promise PlayIfPendingAsync()
    {
        if (IsPlaying || !HasPending) return Promise.Resolved();
        int reward = PendingReward;
        PendingReward = 0;
        m_pendingHold?.Dispose();
        return PlayAsync(reward, new Vector3(m_spawnCenter, 0), muteWhenCovered: true);
    }

    public Promise PlayFromAsync(int reward, SceneObject? source) => reward < 1 || IsPlaying || source == null
        ? Promise.Resolved()
        : PlayAsync(reward, CanvasSpace.PositionIn(Owner, source), muteWhenCovered: false);

    public void PlayFrom(int reward, SceneObject? source) => PlayFromAsync(reward, source).Forget();

    /// <summary>For a player who is in a hurry: what is still in the air arrives at once.</summary>
    public void LandNow() => m_landsNow = IsPlaying;

    internal void Release(CoinHold hold)
    {
        if (s_holds.Remove(hold)) ShowHeld();
    }

    void ShowHeld()
    {
        if (m_coinView == null) return;
        s_heldBalance = m_coinView.ShownBalance;
        if (s_holds.Count == 0) m_coinView.EndCollectAnimation();
        else m_coinView.BeginCollectAnimation((int)Math.Max(0, s_heldBalance - s_holds.Sum(static hold => (long)hold.Coins)));
    }

    /// <summary>What was paid already counts from its reveal on, or the number would jump up, back, and up again.</summary>
    void LeaveOutUnrevealed()
    {
        if (m_coinView == null) return;
        (m_checkedBalance, m_nextCheck) = (m_coinView.CoinValue, Time.UnscaledNow + CheckInterval);
        long coins = 0;
        m_reveals ??= [.. MainSequenceService.Instance.Flows.SelectMany(static flow => flow.Children).OfType<ICoinReveal>()];
        foreach (var reveal in m_reveals) coins += reveal.UnrevealedCoins;
        CoinView.LeftOut = int.CreateSaturating(coins);
    }

    /// <returns>Whether there is one.</returns>
    bool FindTarget()
    {
        var seen = SeenCounter;
        if (seen == null) return false;
        if (seen != m_target) (m_formerTarget, m_target, m_turn) = (m_target, seen, IsPlaying ? 1 - m_turn : 1);
        return true;
    }

    static bool IsMenuCovered() => UIController.Instance != null && UIController.Instance.IsAnyBlockingUIShown;

    async Promise PlayAsync(int reward, Vector3 center, bool muteWhenCovered)
    {
        if (m_coinTemplate == null || !FindTarget()) return;
        IsPlaying = true;
        try
        {
            var attempt = LevelController.SessionId;
            using var hold = HoldBack(reward);
            var flights = Promise.WhenAll(StartFlights(m_coinTemplate, reward, center, hold)).Preserve();

            await PassAsync(m_scaleUpDuration + m_moveDuration);
            if (attempt == LevelController.SessionId && !(muteWhenCovered && IsMenuCovered())) m_firstCoinHitUIFeedback?.Play();
            await flights;
        }
        finally { IsPlaying = m_landsNow = false; }
    }

    /// <summary>Waits, but not longer than the coins may stay in the air.</summary>
    async Promise PassAsync(float seconds)
    {
        for (float time = 0; time < seconds && !m_landsNow; time += TimeUtility.ClampedDeltaTime) await Promise.Yield();
    }

    Promise[] StartFlights(PoolObject template, int reward, Vector3 center, CoinHold hold)
    {
        float detour = Rng.Shared.Range(m_pathCurveMin, m_pathCurveMax);
        var flights = new Promise[Math.Max(1, m_coinCount)];
        for (int i = 0; i < flights.Length; i++)
        {
            int share = reward / flights.Length + (i < reward % flights.Length ? 1 : 0);
            var offset = m_spawnBox * new Vector2(Rng.Shared.Value - 0.5f, Rng.Shared.Value - 0.5f);
            flights[i] = FlyCoinAsync(template, m_spawnInterval * i, share, center + new Vector3(offset, 0), detour, hold);
        }

        return flights;
    }

    async Promise FlyCoinAsync(PoolObject template, float delay, int share, Vector3 start, float detour, CoinHold hold)
    {
        await PassAsync(delay);
        if (this == null) return;
        var rented = PrefabPool.Rent(template);
        var coin = rented.Owner;
        coin.SetParent(Owner, keepWorldPlace: false);
        coin.SiblingIndex = Owner.ChildCount - 1;
        (coin.LocalPosition, coin.LocalRotation, coin.LocalScale) = (start, Quaternion.Identity, Vector3.Zero);
        var growth = coin.JTScale(new Vector3(m_scaleUpTarget), m_scaleUpDuration, JTEase.OutBack);
        await PassAsync(m_scaleUpDuration);
        growth.Kill();
        if (coin == null) return;

        var path = PathGenerator.GenerateTweenPath(start, start + new Vector3(-10, m_startBackY, 0), Landing(), detour);
        var shrinking = coin.JTScale(new Vector3(m_scaleDownTarget), m_scaleDownDuration, JTEase.Linear);
        var flight = coin.FlyAlong(path, Landing, m_moveDuration, m_moveEase);
        await PassAsync(m_moveDuration);
        if (m_landsNow) flight.Kill();
        else await flight;
        shrinking.Kill();
        hold.Coins -= share;
        Land(share);
        PrefabPool.TryReturnInstance(rented);
    }

    /// <summary>Where coins land, in their own space.</summary>
    Vector3 Landing()
    {
        var place = PlaceOf(m_target!);
        return m_turn < 1 && m_formerTarget != null ? Vector3.Lerp(PlaceOf(m_formerTarget), place, Mathx.SmoothStep(m_turn)) : place;
    }

    Vector3 PlaceOf(CoinView counter) =>
        CanvasSpace.PositionIn(Owner, counter.CoinTarget.Owner, counter.CoinTargetWorldPosition) with { Z = 0 };

    void Land(int share)
    {
        var counter = m_target;
        if (counter == null) return;
        counter.AddToDisplayed(share);
        counter.PunchCounter();
        if (counter.CoinTarget.Owner.TryGet(out RewardHitFeedback? hit)) hit.PlayHit();
        if (m_collectVfx == null) return;
        m_collectVfx.Owner.Position = Owner.ToWorld(PlaceOf(counter));
        m_collectVfx.Emit(m_vfxParticlesPerCoin);
    }
}

/// <summary>Coins of the balance that no counter shows until they have flown to one.</summary>
public sealed class CoinHold(RewardCoinCollector collector, int coins) : IDisposable
{
    /// <summary>Those that haven't landed.</summary>
    internal int Coins { get; set; } = coins;

    public void Dispose() => collector.Release(this);
}

/// <summary>A flow of the menu that shows the player coins which were paid before.</summary>
public interface ICoinReveal
{
    /// <summary>The coins that it has yet to show.</summary>
    long UnrevealedCoins { get; }
}
