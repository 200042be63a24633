/*
 * Turns a rung's reward list into economy rewards and grants them under the caller's transaction,
 * answering GrantResult.Nothing when the list is null or empty or no EconomyService exists to pay
 * through.
 */
using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.Journey;

/// <summary>Pays a rung's rewards through the economy.</summary>
public static class JourneyRewards
{
    public static GrantResult Grant(IReadOnlyList<ShopReward>? rewards, EconomyTransaction transaction)
    {
        if (rewards is not { Count: > 0 }) return GrantResult.Nothing;
        if (EconomyService.HasInstance) return EconomyService.Instance.Grant(Reward.ToRewards(rewards), transaction);
        Log.Warning($"{JourneyService.LogTag} No EconomyService to grant milestone rewards through; nothing paid.");
        return GrantResult.Nothing;
    }
}
