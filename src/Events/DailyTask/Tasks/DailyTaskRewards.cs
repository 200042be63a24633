using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>Pays tasks and milestones.</summary>
public static class DailyTaskRewards
{
    public readonly record struct Payout(int Coins, int Lightnings);

    /// <param name="creditLightning">False for milestones, whose lightning would otherwise reach further milestones.</param>
    public static Payout Grant(IEnumerable<ShopReward?>? rewards, EconomyTransaction transaction, bool creditLightning)
    {
        var due = Reward.ToRewards(rewards).FindAll(static reward => reward.Amount > 0);
        var paid = due.FindAll(reward => creditLightning || reward.Type != GameResourceType.Lightning);
        if (paid.Count > 0) EconomyService.Instance.Grant(paid, transaction);
        return new Payout(int.CreateSaturating(Reward.Total(due, GameResourceType.Coin)),
            int.CreateSaturating(Reward.Total(due, GameResourceType.Lightning)));
    }
}
