using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>A task: it can be claimed once its counter has reached the target.</summary>
public readonly record struct DailyTaskDefinition(
    string Id, string Counter, int Target, ShopReward[]? Rewards, DailyTaskCategory Category)
{
    public bool IsValid => !string.IsNullOrEmpty(Id) && !string.IsNullOrEmpty(Counter) && Target > 0;
}
