using Core.Economy;
using Core.Shop.Data;
using Core.UI;

namespace Core.LiveOps;

/// <summary>After the claim: boosters fly to the Play button, lives and coins to their counters, and the rest fades.</summary>
public partial class RewardResultsPopup
{
    [Authored] float m_collectStagger = 0.08f;
    [Authored] float m_coinFadeDuration = 0.2f;
    [Authored] float m_fadeOutDuration = 0.3f;

    protected virtual bool FliesToLivesCounter => true;

    /// <summary>Otherwise a booster that has nowhere to fly to vanishes at once.</summary>
    protected virtual bool FadesWithoutPlayButton => true;

    protected virtual bool FliesToPlayButton(GameResourceType type) =>
        RewardTypes.IsBooster(type) || RewardTypes.IsAdRemoval(type);

    async Promise CollectAsync(ResultsShowing results)
    {
        int showing = Showing;
        using (UIInputBlocker.Instance.Block())
        {
            m_canvasGroup.BlocksTouches = false;
            var parts =
                m_tiles.Select((tile, i) => CollectOneAsync(tile, results.Rewards[i], results, i * m_collectStagger)).ToList();
            parts.Add(m_canvasGroup.JTAlpha(0, m_fadeOutDuration, m_fadeEase).ToPromise());
            await Promise.WhenAll(parts);
        }

        if (IsStillShowing(showing)) Hide();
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

    /// <summary>The first coin tile flies all the coins, since the collector runs one animation at a time.</summary>
    static Promise FlyCoinsAsync(UIRewardItem tile, ResultsShowing results)
    {
        long coins = Reward.Total(results.Rewards, GameResourceType.Coin);
        var collector = RewardCoinCollector.Instance;
        return collector != null ? collector.PlayFromAsync(int.CreateSaturating(coins), tile.Owner) : Promise.Resolved();
    }
}
