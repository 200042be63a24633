using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.BrumoLeague;

/// <summary>Pays the prize of a rank.</summary>
public static class BrumoLeagueRewards
{
    public static Payout Grant(IReadOnlyList<ShopReward?>? rewards, EconomyTransaction transaction)
    {
        var due = Reward.ToRewards(rewards).FindAll(static reward => reward.Amount >= 1);
        if (due.Count == 0) return default;

        var result = EconomyService.Instance.Grant(due, transaction);
        if (result is { Emitted: true, Applied: false })
            Log.Warning(
                $"{BrumoLeagueService.LogTag} Rank reward grant {result.GrantId} not fully applied ({result.AppliedReason}).");
        return new Payout(int.CreateSaturating(Reward.Total(due, GameResourceType.Coin)));
    }

    public readonly record struct Payout(int Coins);
}
