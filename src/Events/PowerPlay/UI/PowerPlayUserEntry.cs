using System.Numerics;
using Engine.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>A lane of the board, on which a buggy drives to the line.</summary>
public sealed class PowerPlayUserEntry : Component
{
    [Authored] PowerPlayRacerView m_racer = null!;
    [Authored] RankRewardPreview m_prize = null!;
    [Authored] Rect m_buggy = null!;
    [Authored] float m_startX, m_finishX;
    [Authored] float m_driveSeconds = 1.1f, m_secondsBetweenLanes = 0.08f;

    TweenHandle m_drive;
    float m_destinationX;

    public SceneObject RewardAnchor => m_prize.Anchor;

    public override void OnDisable()
    {
        m_drive.Kill();
        m_buggy.AnchoredPosition = m_buggy.AnchoredPosition with { X = m_startX };
        m_destinationX = m_startX;
    }

    public void Bind(PowerPlayBoardEntry entry, IReadOnlyList<PowerPlayBoardEntry> board, int courseLength, Tooltip tooltip)
    {
        m_racer.Bind(entry, board);
        m_prize.Show(PowerPlayEventController.Instance.BuildRankRewards(entry.Rank), tooltip);
        float x = float.Lerp(m_startX, m_finishX, MathF.Min(1, (float)entry.Score / courseLength));
        if (x == m_destinationX) return;
        m_destinationX = x;
        m_drive.Kill();
        m_drive = m_buggy.JTAnchoredPos(new Vector2(x, m_buggy.AnchoredPosition.Y), m_driveSeconds, JTEase.InOutCubic)
            .SetDelay(entry.Rank * m_secondsBetweenLanes);
    }
}
