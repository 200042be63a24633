using System.Numerics;
using Core.Economy;
using Core.UI;

namespace Core.LiveOps;

/// <summary>
/// Lets copies of rewards rise and fade over a screen, as children of this object. They only show what was earned.
/// </summary>
public sealed class RewardCopies : Component
{
    [Authored] PoolObject m_template = null!;
    [Authored] RewardItemAnimationConfig m_animation = null!;
    [Authored] float m_delayBetweenRewards = 0.0167f;
    [Authored] CountLabelPlacement m_countPlacement = CountLabelPlacement.ByType;

    /// <param name="startOf">The world position of a reward, by its index.</param>
    public void Play(IReadOnlyList<Reward> rewards, Func<int, Vector3> startOf) => PlayAsync(rewards, startOf).Forget();

    /// <summary>Over when the last copy has faded.</summary>
    /// <inheritdoc cref="Play"/>
    public Promise PlayAsync(IReadOnlyList<Reward> rewards, Func<int, Vector3> startOf) => Promise.WhenAll(
    [
        .. rewards.Index().Where(static each => each.Item.Amount != 0)
            .Select((each, started) => FloatAsync(each.Item, startOf(each.Index), started * m_delayBetweenRewards)),
    ]);

    async Promise FloatAsync(Reward reward, Vector3 position, float delay)
    {
        if (delay > 0) await Promise.Wait(delay);
        if (this == null || !Owner.IsActive) return;
        using var copy = PrefabPool.Rent(m_template);
        copy.Owner.SetParent(Owner, keepWorldPlace: false);
        copy.Owner.Position = position;
        var tile = copy.Get<UIRewardItem>()!;
        tile.SetData(reward, countPlacement: m_countPlacement);
        await tile.PlayRewardAnimationAsync(m_animation);
    }
}
