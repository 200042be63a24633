/*
 * Converts a rung's shop rewards and grants them under the caller's transaction; a null or empty
 * list grants nothing.
 */
using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.Journey;

/// <summary>Pays a rung's rewards through the economy.</summary>
public static class JourneyRewards
{
    public static GrantResult Grant(IReadOnlyList<ShopReward>? rewards, EconomyTransaction transaction) =>
        rewards is { Count: > 0 } ? EconomyService.Instance.Grant(Reward.ToRewards(rewards), transaction) : GrantResult.Nothing;
}
