using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.ProgressOffer;

/// <summary>The stages of one offer, of which there is at least one.</summary>
public sealed class ProgressOfferTrack(ProgressOfferStage[] stages)
{
    public IReadOnlyList<ProgressOfferStage> Stages => stages;

    public int StageCount => stages.Length;

    public int MaxProgress => stages[^1].Requirement;

    public long TotalCoins => Reward.Total(stages.SelectMany(static stage => stage.Rewards), GameResourceType.Coin);

    /// <summary>The next one to reach, or the last.</summary>
    public ProgressOfferStage GetStage(int progress) => stages.FirstOrDefault(stage => stage.Requirement > progress, stages[^1]);

    public int CountReached(int progress) => stages.Count(stage => stage.Requirement <= progress);

    public void GetClaimableStageIndices(int progress, List<int> claimed, List<int> result)
    {
        result.Clear();
        foreach (var stage in stages)
        {
            if (stage.Requirement <= progress && !claimed.Contains(stage.Index)) result.Add(stage.Index);
        }
    }

    public List<Reward> BuildRewards(IEnumerable<int> indices) =>
        Reward.Aggregate(stages.Where(stage => indices.Contains(stage.Index)).SelectMany(static stage => stage.Rewards));
}

/// <param name="Requirement">The wins that reach it, counted from the start of the offer.</param>
public readonly record struct ProgressOfferStage(int Index, int Requirement, IReadOnlyList<Reward> Rewards);
