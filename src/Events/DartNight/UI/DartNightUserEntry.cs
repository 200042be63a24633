using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.DartNight;

/// <summary>One row of the ranking, with the first reward that its rank would win.</summary>
public sealed class DartNightUserEntry : Component
{
    [Authored] RankBadge m_rank = null!;
    [Authored] AvatarView m_avatar = null!;
    [Authored] Text m_nameText = null!;
    [Authored] Text m_scoreText = null!;
    [Authored] UIRewardItem m_rewardIcon = null!;
    [Authored] Image m_bgImage = null!;
    [Authored] Sprite m_defaultBgSprite = null!, m_selfBgSprite = null!;

    public void Bind(DartNightLeaderboard.Entry entry)
    {
        m_rank.Show(entry.Rank, entry.IsPlayer);
        m_avatar.ShowWrapped(entry.IconIndex, entry.FrameIndex);
        (m_nameText.Value, m_scoreText.Value) = (entry.Name, NumberFormat.Grouped(entry.Score));
        m_bgImage.Sprite = entry.IsPlayer ? m_selfBgSprite : m_defaultBgSprite;

        var rewards = DartNightService.Instance.GetRankReward(entry.Rank);
        m_rewardIcon.Owner.SetActive(rewards.Count > 0);
        if (rewards.Count > 0) m_rewardIcon.SetData(rewards[0]);
    }
}
