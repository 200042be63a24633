using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>What the server's record of a purchase says about a registered product.</summary>
public sealed record IAPRecordMetadata(string? ProductTitle, float PriceUSD, List<IAPReward> Rewards);
