using System.Text.Json.Serialization;
using Core.Shop.Data;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>
/// A step, in a document and in a saved day. Rewards of no amount, and those that are no prizes, are left out of what it pays.
/// </summary>
public sealed class WatchAndWinOfferStepDto
{
    /// <summary>Counted over the whole day, not from the step before.</summary>
    [JsonPropertyName("n")] public int AdsRequired { get; set; }

    [JsonPropertyName("r"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public List<LiveOpsRewardDto?>? Rewards { get; set; }

    [JsonIgnore] public bool HasValidReward => Rewards?.Exists(LiveOpsRewardDtos.IsPayable) == true;

    [JsonIgnore] public bool IsValid => AdsRequired > 0 && HasValidReward;

    /// <summary>A missing step becomes an empty one, so that the others keep their numbers.</summary>
    public static List<WatchAndWinOfferStepDto> CopyLadder(IEnumerable<WatchAndWinOfferStepDto?> steps) =>
        [.. steps.Select(static step => step?.Clone() ?? new())];

    public List<ShopReward> ToShopRewards() => LiveOpsRewardDtos.ToShopRewards(Rewards?.Where(LiveOpsRewardDtos.IsPayable));

    public WatchAndWinOfferStepDto Clone() => new()
    {
        AdsRequired = AdsRequired,
        Rewards = Rewards?.ConvertAll(static line =>
            line == null ? null : new LiveOpsRewardDto { Type = line.Type, Amount = line.Amount }),
    };
}
