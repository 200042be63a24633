/*
 * Launches one pooled copy per reward with a positive amount and lets each play its own animation
 * upwards from the prize. PlayClaimAsync takes a new m_version, and LaunchRewardCopiesAsync stops
 * launching once that number is out of date. Copies already in flight are tracked in
 * m_flyingCopies, which is shared by the wait for the last copy, the clean-up of each copy and
 * ReturnCopies. SetStep has to run first, since the rewards, the icon and the bundle flag are read
 * from the step on show.
 */
using System.Numerics;
using Core.Economy;
using Core.UI;
using Engine.UI;

namespace Core.LiveOps.InviteFriends;

/// <summary>A reached step: copies of its rewards rise from the prize, those of a bundle in a fan.</summary>
public sealed partial class InviteFriendsProgressWidget
{
    readonly List<PoolObject> m_flyingCopies = [];

    [Authored] PoolObject m_animatedRewardItemPrefab = null!;
    [Authored] RewardItemAnimationConfig m_rewardAnimConfig = null!;

    /// <summary>The copies' parent; the fan stays within it.</summary>
    [Authored] Rect m_rewardAnimRoot = null!;

    [Authored] float m_delayBetweenRewards = 0.08f, m_claimHoldDuration = 0.6f;
    [Authored] float m_bundleItemScale = 0.6f, m_bundleSpreadDuration = 0.3f;
    [Authored] JTEase m_bundleSpreadEase = JTEase.OutQuad;

    /// <summary>In multiples of the height of a copy's icon.</summary>
    [Authored] float m_bundleItemSpacing = 0.8f, m_bundleItemJitter, m_bundleEdgeMargin = 0.25f;

    /// <summary>More copies than this move closer together.</summary>
    [Authored] int m_bundleMaxFanCount = 3;

    /// <summary>
    /// The place of a copy in spacings from the prize: 0, 1, -1, 2 and so on, squeezed into the width of the fan.
    /// </summary>
    public static float GetFanSlot(int index, int copies, int fan)
    {
        // Integer division pairs the indices: 1 and 2 give 1 and -1, 3 and 4 give 2 and -2.
        float slot = (index + 1) / 2 * (index % 2 == 1 ? 1 : -1);
        if (copies <= fan) return slot;
        // An even number has no middle copy, so the slots lie on halves: four copies get 0.5,
        // -0.5, 1.5 and -1.5.
        if (copies % 2 == 0) slot = (index / 2 + 0.5f) * (index % 2 == 0 ? 1 : -1);
        int high = fan / 2, low = -((fan - 1) / 2);
        // Maps the slots onto low to high. Four copies in a fan of 3 (-1 to 1) are scaled by 2/3
        // to about 0.33, -0.33, 1 and -1. More copies than fan means at least two here, so the
        // divisor isn't zero.
        return slot * (high - low) / (copies - 1) + (high + low) / 2f;
    }

    public async Promise PlayClaimAsync(bool waitForCopies)
    {
        if (!Owner.IsActive) return;
        // A new number also ends an earlier launch, and makes a pending ScaleIconAsync return
        // false.
        int version = ++m_version;
        if (!waitForCopies)
        {
            LaunchRewardCopiesAsync(version).Forget();
            await Promise.Wait(m_claimHoldDuration);
            return;
        }

        // The launch ends before its copies do, so the list is watched until the last one has
        // removed itself.
        await LaunchRewardCopiesAsync(version);
        while (version == m_version && m_flyingCopies.Count > 0) await Promise.NextFrame();
    }

    async Promise LaunchRewardCopiesAsync(int version)
    {
        // A list of its own, because SetStep may replace m_rewards during the waits between
        // copies.
        var rewards = m_rewards.Where(static reward => reward.Amount > 0).ToList();
        var root = m_rewardAnimRoot.Owner;
        // From world space into the root's own units, in which the holders are placed.
        var origin = (m_rewardIcon.IconWorldCenter - root.Position) / root.LossyScale.X;
        float height = m_rewardIcon.IconWorldHeight / root.LossyScale.Y * (m_rewardIsBundle ? m_bundleItemScale : 1);
        int fan = Math.Max(1, m_bundleMaxFanCount);
        float shift = GetFanShift(origin.X, Math.Min(rewards.Count, fan), height);
        for (int i = 0; i < rewards.Count && version == m_version; i++)
        {
            float jitter = m_bundleItemJitter * (2 * Random.Shared.NextSingle() - 1);
            float offset = m_rewardIsBundle
                ? shift + (GetFanSlot(i, rewards.Count, fan) * m_bundleItemSpacing + jitter) * height
                : 0;
            SpawnAndAnimateCopyAsync(origin, rewards[i], height, offset).Forget();
            if (i < rewards.Count - 1) await Promise.Wait(m_delayBetweenRewards);
        }
    }

    /// <summary>How far the whole fan has to move to stay within the root.</summary>
    float GetFanShift(float x, int copies, float height)
    {
        if (copies < 2) return 0;
        float pad = 0.5f + m_bundleItemJitter + m_bundleEdgeMargin, edge = m_rewardAnimRoot.Width / 2;
        // An even fan has its extra copy on the right: four reach 2 spacings right and 1 left.
        // With x 200, height 100, pad 0.75, spacing 0.8 and three copies, right is 355; an edge of
        // 300 then gives a shift of -55.
        float right = x + height * (pad + m_bundleItemSpacing * (copies / 2));
        float left = x - height * (pad + m_bundleItemSpacing * ((copies - 1) / 2));
        return right > edge ? edge - right : MathF.Max(0, -edge - left);
    }

    /// <summary>A holder scales and spreads the copy, whose own animation moves it.</summary>
    async Promise SpawnAndAnimateCopyAsync(Vector3 origin, Reward reward, float height, float offset)
    {
        var holder = new SceneObject("RewardCopyHolder");
        holder.Add<Rect>();
        holder.SetParent(m_rewardAnimRoot.Owner, keepWorldPlace: false);
        var copy = PrefabPool.Rent(m_animatedRewardItemPrefab);
        m_flyingCopies.Add(copy);
        try
        {
            var tile = copy.Get<UIRewardItem>()!;
            tile.Owner.SetParent(holder, keepWorldPlace: false);
            (tile.Owner.LocalPosition, tile.Owner.LocalScale) = (Vector3.Zero, Vector3.One);
            tile.SetData(reward);
            (holder.LocalPosition, holder.LocalScale) = (origin, new Vector3(height / tile.IconRectHeight));
            _ = holder.JTLocalMoveX(origin.X + offset, m_bundleSpreadDuration, m_bundleSpreadEase);
            await tile.PlayRewardAnimationAsync(m_rewardAnimConfig);
        }
        finally
        {
            // Remove fails if ReturnCopies has already taken the copy, which keeps it from being
            // returned twice.
            if (m_flyingCopies.Remove(copy)) PrefabPool.TryReturnInstance(copy);
            if (holder != null) holder.Destroy();
        }
    }

    void ReturnCopies()
    {
        // The list is emptied before the copies go back, so a copy's own clean-up finds nothing
        // left to return.
        PoolObject[] copies = [.. m_flyingCopies];
        m_flyingCopies.Clear();
        foreach (var copy in copies) PrefabPool.TryReturnInstance(copy);
    }
}
