using Core.Shop.Data;

namespace Core.LiveOps.WelcomeBack;

/// <summary>The gift for so many days away.</summary>
public sealed record WelcomeBackTier(int ReturnDay, IReadOnlyList<ShopReward> Rewards);
