using System.Numerics;
using Core.Economy;
using Core.Events;
using Core.Shop.Data;
using Core.UI;
using Engine.Content;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.LiveOps;

/// <summary>
/// The results popup of all events and offers; each gives it a skin of features/live-ops/Results. Rewards pop in one after the
/// other, and on Claim each flies to its place in the menu. The popup itself pays nothing.
/// </summary>
public class RewardResultsPopup : ResultsPopup
{
    /// <summary>The message of a skin that has nothing of its own to say.</summary>
    const string PlainMessage = "live_ops.your_rewards";

    /// <summary>All that fades; the tiles lie above it.</summary>
    [Authored] CanvasGroup m_canvasGroup = null!;

    [Authored] Button m_claimButton = null!;
    [Authored] Rect m_flyLayer = null!;

    /// <summary>The game's plain reward tile unless the skin has its own.</summary>
    [Authored] SceneObject? m_rewardItemTemplate;

    /// <summary>Shows the text of the key <see cref="m_messagePrefix"/> + the showing's detail, if there is a prefix.</summary>
    [Authored] LocalizedText? m_message;

    [Authored] string m_messagePrefix = "";
    [Authored] float m_fadeInDuration = 0.25f;
    [Authored] float m_itemStagger = 0.12f;
    [Authored] float m_itemPopDuration = 0.25f;
    [Authored] JTEase m_popEase = JTEase.OutBack;
    [Authored] JTEase m_fadeEase = JTEase.OutQuad;

    /// <summary>The largest scales; tiles get smaller where they wouldn't fit.</summary>
    [Authored] float m_rewardItemScale = 2, m_singleRewardItemScale = 2.5f;

    [Authored] bool m_announcesDailyTasks = true;
    [Authored] Feedback? m_popFeedback;
    [Authored] float m_collectStagger = 0.08f;
    [Authored] float m_coinFadeDuration = 0.2f;
    [Authored] float m_fadeOutDuration = 0.3f;

    readonly List<UIRewardItem> m_tiles = [];
    string? m_skinMessage;
    bool m_claiming;

    protected virtual bool FliesToLivesCounter => true;

    /// <summary>Otherwise a booster that has nowhere to fly to vanishes at once.</summary>
    protected virtual bool FadesWithoutPlayButton => true;

    public override void OnCreate() => m_claimButton.Clicked.Add(OnClaimClicked);

    [Callable]
    public void OnClaimClicked()
    {
        if (m_claiming || Results is not { } results) return;
        m_claiming = true;

        // Timed rewards start when their tile lands.
        using (TimedRewards.DeferActivation()) results.Claim();
        if (m_announcesDailyTasks) Service.EventManager.SendEvent(new RewardsClaimedEvent());
        if (Results == results && !IsClosing) RunGuarded(() => CollectAsync(results));
    }

    protected override void OnOpen(ResultsShowing results)
    {
        (m_claiming, m_claimButton.Interactable) = (false, false);
        (m_canvasGroup.Alpha, m_canvasGroup.BlocksTouches) = (0, true);
        if (m_message != null) ShowMessage(m_message, results);
        float scale = LayOutTiles(results.Rewards);
        RunGuarded(() => RevealAsync(scale));
    }

    /// <summary>In place of the plain message a single reward is called by its name.</summary>
    void ShowMessage(LocalizedText message, ResultsShowing results)
    {
        m_skinMessage ??= message.Key;
        message.Key = m_messagePrefix.Length > 0 ? m_messagePrefix + results.Detail
            : m_skinMessage == PlainMessage && results.Rewards is [var only] ? EconomyService.Instance.GetDefinition(only.Type).NameKey
            : m_skinMessage;
    }

    protected override void OnResultsClosed()
    {
        foreach (var tile in m_tiles) tile.Owner.Destroy();
        m_tiles.Clear();
        TimedRewards.ActivateAllBanked();
    }

    protected virtual bool FliesToPlayButton(GameResourceType type) =>
        RewardTypes.IsBooster(type) || RewardTypes.IsAdRemoval(type);

    /// <summary>The first coin tile flies all the coins, since the collector runs one animation at a time.</summary>
    static Promise FlyCoinsAsync(UIRewardItem tile, ResultsShowing results)
    {
        long coins = Reward.Total(results.Rewards, GameResourceType.Coin);
        results.HeldCoins?.Dispose();
        var collector = RewardCoinCollector.Instance;
        return collector != null ? collector.PlayFromAsync(int.CreateSaturating(coins), tile.Owner) : Promise.Resolved();
    }

    /// <summary>In centred rows of about equal length.</summary>
    /// <returns>The scale at which they fit.</returns>
    float LayOutTiles(IReadOnlyList<Reward> rewards)
    {
        if (m_rewardItemTemplate == null) m_rewardItemTemplate = Assets.Load<SceneObject>("features/rewards/RewardItem");
        int rows = Math.Max(1, (int)MathF.Sqrt(rewards.Count)), columns = Math.Max(1, (rewards.Count + rows - 1) / rows);
        float pitch = m_rewardItemTemplate.Get<Rect>()!.Width * 1.1f;
        bool isOneThing = rewards is [{ Amount: 1 } only] && RewardTypes.IsBooster(only.Type);
        float scale = MathF.Min(rewards.Count == 1 ? m_singleRewardItemScale : m_rewardItemScale,
            MathF.Min(m_flyLayer.Width / columns, m_flyLayer.Height / rows) / pitch);

        foreach (var (index, reward) in rewards.Index())
        {
            var (row, column) = Math.DivRem(index, columns);
            int inRow = Math.Min(columns, rewards.Count - row * columns);
            var tile = m_rewardItemTemplate.Clone(m_flyLayer.Owner).Get<UIRewardItem>()!;
            tile.SetData(reward, showCount: !isOneThing, showParticle: true);
            tile.Get<Rect>()!.AnchoredPosition = new Vector2(column - (inRow - 1) / 2f, (rows - 1) / 2f - row) * pitch * scale;
            tile.Owner.LocalScale = Vector3.Zero;
            m_tiles.Add(tile);
        }

        return scale;
    }

    async Promise RevealAsync(float scale)
    {
        int showing = Showing;
        await UIController.Instance!.PastPicture.HoldAsync(m_canvasGroup.JTAlpha(1, m_fadeInDuration, m_fadeEase).ToPromise());
        for (int i = 0; IsStillShowing(showing) && i < m_tiles.Count; i++)
        {
            _ = m_tiles[i].Owner.JTScale(new Vector3(scale), m_itemPopDuration, m_popEase);
            m_popFeedback?.Play();
            await Promise.Wait(i < m_tiles.Count - 1 ? m_itemStagger : m_itemPopDuration);
        }

        if (IsStillShowing(showing) && !m_claiming) m_claimButton.Interactable = true;
    }

    async Promise CollectAsync(ResultsShowing results)
    {
        int showing = Showing;
        using var blocked = UIInputBlocker.Instance.Block();
        m_canvasGroup.BlocksTouches = false;
        var flights = Promise.WhenAll(
            m_tiles.Select((tile, i) => CollectOneAsync(tile, results.Rewards[i], results, i * m_collectStagger))).Preserve();

        await m_canvasGroup.JTAlpha(0, m_fadeOutDuration, m_fadeEase);
        if (await IsCutShortAsync(flights)) await LandNowAsync();
        if (IsStillShowing(showing)) CloseAtOnce();
    }

    static async Promise<bool> IsCutShortAsync(Promise flights)
    {
        bool isOver = false, isTapped = false;
        try { await Promise.Race(flights, Promise.WaitUntil(() => isOver || (isTapped = EventSystem.IsTapped))); }
        finally { isOver = true; }

        return isTapped;
    }

    async Promise LandNowAsync()
    {
        if (RewardCoinCollector.Instance != null) RewardCoinCollector.Instance.LandNow();
        await Promise.WhenAll(m_tiles.Select(tile => tile.FadeAsync(0, m_coinFadeDuration / 2)));
    }

    async Promise CollectOneAsync(UIRewardItem tile, Reward reward, ResultsShowing results, float delay)
    {
        if (reward.Type == GameResourceType.Coin)
        {
            // Without a delay, or the counter would show the new balance before it is set back.
            await Promise.WhenAll(FlyCoinsAsync(tile, results), tile.FadeAsync(0, m_coinFadeDuration));
            return;
        }

        await Promise.Wait(delay);
        if (tile == null) return;
        var (target, flight) = FliesToPlayButton(reward.Type) ? (results.BoosterTarget, results.BoosterFlyConfig)
            : reward.Type == GameResourceType.InfiniteLives && FliesToLivesCounter ? (results.LivesTarget, results.LivesFlyConfig)
            : (null, null);
        if (target != null) await tile.FlyToAsync(target, flight);
        TimedRewards.ActivateBanked(reward.Type);
        if (tile == null) return;
        if (target == null && (FadesWithoutPlayButton || !FliesToPlayButton(reward.Type)))
        {
            await tile.FadeAsync(0, m_coinFadeDuration);
            return;
        }

        tile.HideOnLand();
        if (target != null && target.TryGet(out RewardHitFeedback? hit)) hit.PlayHit();
    }
}
