using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.DartNight;

/// <summary>Pays steps and ranks.</summary>
public static class DartNightRewards
{
    public readonly record struct Payout(int Coins, int DartTokens);

    /// <summary>Darts among the rewards are only counted, not paid: paying them would earn further rewards.</summary>
    public static Payout Grant(IEnumerable<Reward> rewards, EconomyTransaction transaction)
    {
        List<Reward> due = [.. rewards.Where(static reward => reward.Amount > 0)];
        var paid = due.FindAll(static reward => reward.Type != GameResourceType.DartToken);
        if (paid.Count > 0) EconomyService.Instance.Grant(paid, transaction);
        return new Payout(int.CreateSaturating(Reward.Total(due, GameResourceType.Coin)),
            int.CreateSaturating(Reward.Total(due, GameResourceType.DartToken)));
    }
}
