using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>A milestone as a running week has saved it.</summary>
/// <param name="IconIndex">Into the pictures of all authored milestones.</param>
public sealed record LightningThresholdSnapshot(int Threshold, ShopReward[]? Rewards, int? IconIndex);
