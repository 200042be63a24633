using Core.Shop.Data;

namespace Core.LiveOps.WelcomeBack;

/// <summary>The gift for that many days away.</summary>
public sealed record WelcomeBackTier(int ReturnDay, IReadOnlyList<ShopReward> Rewards);
