using System.Numerics;
using Core.Economy;
using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>One row of the table: rank, face, name, prize and points.</summary>
public sealed class BrumoLeagueEntryRow : Component
{
    /// <summary>The visible content; it slides while the row itself keeps its place in the list.</summary>
    [Authored] Rect m_body = null!;

    [Authored] BrumoLeagueTierView m_tierView = null!;
    [Authored] Image m_bgImage = null!, m_rankBGImage = null!;
    [Authored] Text m_rankText = null!, m_nameText = null!, m_pointsText = null!;
    [Authored] AvatarView m_avatar = null!;
    [Authored] RankRewardPreview m_prize = null!;
    [Authored] SceneObject m_score = null!;

    /// <summary>After the name: how many ranks were gained or lost since the player last looked.</summary>
    [Authored] SceneObject m_trend = null!, m_rising = null!, m_falling = null!;

    [Authored] Text m_trendText = null!;

    /// <summary>From rank 1 down; the last serves all further ranks.</summary>
    [Authored] List<BrumoLeagueRankVisual> m_rankBgEntries = [];

    [Authored] BrumoLeagueRankVisual m_playerEntry = null!;
    [Authored] float m_slideDelay = 0.2f, m_slideSeconds = 0.6f;

    /// <summary>
    /// Limits a slide to one row's height: longer ones would leave the table full of holes while it is reshuffled.
    /// </summary>
    [Authored] float m_longestSlide = 142;

    TweenHandle m_slide, m_scorePop;

    public void Bind(BrumoLeagueLobby.Entry entry, BrumoLeagueTier tier, Tooltip rewardTooltip)
    {
        m_slide.Kill();
        m_scorePop.Kill();
        (m_body.AnchoredPosition, m_score.LocalScale) = (Vector2.Zero, Vector3.One);

        var look = entry.IsPlayer ? m_playerEntry : m_rankBgEntries[Math.Clamp(entry.Rank, 1, m_rankBgEntries.Count) - 1];
        (m_bgImage.Sprite, m_rankBGImage.Sprite, m_rankText.Style) = (look.BGSprite, look.RankBG, look.RankLettering);
        (m_rankText.Value, m_nameText.Value, m_pointsText.Value) = ($"{entry.Rank}", entry.Name, NumberFormat.Grouped(entry.Points));
        m_avatar.ShowWrapped(entry.IconIndex, entry.FrameIndex);
        m_prize.Show(Reward.Aggregate(BrumoLeagueService.Instance.GetRankReward(entry.Rank)), rewardTooltip);
        m_tierView.Show(tier);
    }

    public void ShowTrend(int ranksGained)
    {
        m_trend.SetActive(ranksGained != 0);
        m_trendText.Value = $"{Math.Abs(ranksGained)}";
        m_rising.SetActive(ranksGained > 0);
        m_falling.SetActive(ranksGained < 0);
    }

    /// <param name="height">How far above its current position the row stood before.</param>
    public void ArriveFrom(float height, bool hasScored)
    {
        if (height != 0)
        {
            m_body.AnchoredPosition = new Vector2(0, Math.Clamp(height, -m_longestSlide, m_longestSlide));
            m_slide = m_body.JTAnchoredPosY(0, m_slideSeconds, JTEase.InOutCubic).SetDelay(m_slideDelay);
        }

        if (!hasScored) return;
        m_score.LocalScale = new Vector3(1.25f);
        m_scorePop = m_score.JTScale(Vector3.One, m_slideSeconds, JTEase.OutBounce).SetDelay(m_slideDelay);
    }

    public sealed class BrumoLeagueRankVisual
    {
        [Authored] public Sprite RankBG { get; set; } = null!;
        [Authored] public Sprite BGSprite { get; set; } = null!;
        [Authored] public TextStyle RankLettering { get; set; } = null!;
    }
}
