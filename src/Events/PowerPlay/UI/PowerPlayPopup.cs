using Engine.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>
/// The race screen: the lanes and what a win brings while a session runs, and the player's place once it is over.
/// </summary>
public sealed class PowerPlayPopup : LiveOpsPopup<PowerPlayEventController>
{
    const string ClaimKey = "power_play.claim", ContinueKey = "power_play.continue";

    [Authored] PowerPlayBoardView m_board = null!;
    [Authored] Text m_sessionsWonText = null!;
    [Authored] Tooltip m_rewardTooltip = null!;
    [Authored] SceneObject m_activeGroup = null!;

    /// <summary>By difficulty.</summary>
    [Authored] List<Text> m_pointTexts = [];

    [Authored] SceneObject m_completedGroup = null!;
    [Authored] RankBadge m_finishedRank = null!;
    [Authored] RankRewardPreview m_resultReward = null!;
    [Authored] SceneObject m_noReward = null!, m_nextRaceTomorrow = null!;
    [Authored] LocalizedText m_continueButtonText = null!;

    public SceneObject ResultRewardAnchor => m_resultReward.Anchor;

    /// <summary>The continue button and the close button: nobody leaves without their prize.</summary>
    [Callable]
    public void OnDismissClicked()
    {
        Close();
        Feature.NotifyScreenClosed();
        Feature.AcknowledgeResolve();
        MenuFlows.Enqueue<PowerPlayResultSequence>(isForced: true);
        PowerPlayStartSequence.TryEnqueueStartPopup();
    }

    [Callable]
    public void OnInfoClicked() => Hub.PowerPlayInfoUI.Show();

    protected override void OnOpen()
    {
        Feature.MarkResolvePresented();
        base.OnOpen();
    }

    protected override void Refresh()
    {
        bool isLive = Feature.IsSessionLive;
        m_activeGroup.SetActive(isLive);
        m_completedGroup.SetActive(!isLive);
        m_sessionsWonText.Value = $"{Math.Clamp(Feature.WonSessionCount, 0, Feature.MaxWinCount)}/{Feature.MaxWinCount}";
        m_board.EndAbove((isLive ? m_activeGroup : m_completedGroup).Get<Rect>()!);
        m_board.Show(Feature.GetLeaderboard());
        foreach (var (difficulty, text) in m_pointTexts.Index())
            text.Value = $"+{Feature.PointsForDifficulty((LevelDifficulty)difficulty)}";
        if (!isLive) ShowResult(Feature.ResolveRank);
    }

    void ShowResult(int rank)
    {
        var rewards = Feature.BuildRankRewards(rank);
        m_finishedRank.Show(rank);
        m_resultReward.Show(rewards, m_rewardTooltip);
        m_noReward.SetActive(rewards.Count == 0);
        m_nextRaceTomorrow.SetActive(Feature.IsNextRaceTomorrow);
        m_continueButtonText.Key = rewards.Count > 0 ? ClaimKey : ContinueKey;
    }
}
