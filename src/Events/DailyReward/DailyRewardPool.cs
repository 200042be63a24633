using Core.Economy;
using Engine.Maths;

namespace Core.LiveOps.DailyReward;

/// <summary>The cards that a run draws from and lays out. An invalid index has no reward and no weight.</summary>
public readonly record struct DailyRewardPool(IReadOnlyList<DailyRewardCardSnapshot?> Cards)
{
    public int Count => Cards.Count;

    /// <summary>The indices of all cards that hold a reward.</summary>
    public List<int> RewardIndices => [.. Enumerable.Range(0, Count).Where(HasReward)];

    public bool HasReward(int index) => At(index)?.Reward != null;

    public Reward? RewardAt(int index) => At(index)?.Reward is { } reward ? Reward.From(reward) : null;

    public int WeightAt(int index) => Math.Max(0, At(index)?.Weight ?? 0);

    /// <summary>One of the candidates, by its weight; -1 if none has any.</summary>
    public int PickWeightedIndex(IReadOnlyList<int> candidates)
    {
        long total = 0;
        foreach (int index in candidates) total += WeightAt(index);
        if (total == 0) return -1;
        long roll = Rng.Shared.Below(int.CreateSaturating(total));
        foreach (int index in candidates)
        {
            if ((roll -= WeightAt(index)) < 0) return index;
        }

        return -1;
    }

    /// <summary>
    /// A reward index for each place of the board: the won one on the picked card, the others shuffled around it.
    /// </summary>
    /// <param name="emptyCard">A place that gets none.</param>
    public static List<int> LayOut(int pickedCard, int wonIndex, IEnumerable<int> candidates, int emptyCard = -1)
    {
        var others = new Queue<int>(BotRoll.Shuffled(candidates.Where(index => index != wonIndex), Rng.Shared.Below));
        return
        [
            .. Enumerable.Range(0, DailyRewardsRewardConfig.CardCount).Select(card =>
                card == pickedCard ? wonIndex : card != emptyCard && others.TryDequeue(out int next) ? next : -1),
        ];
    }

    DailyRewardCardSnapshot? At(int index) => index >= 0 && index < Count ? Cards[index] : null;
}
