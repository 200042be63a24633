using Core.UI;
using Engine.UI;

namespace Core.LiveOps.DartNight;

/// <summary>The night at a glance: track, streak and ranking while it runs, and the final rank once it is over.</summary>
public sealed class DartNightScreen : LiveOpsPopup<DartNightService>
{
    const string ClaimLabelKey = "common.claim", ContinueLabelKey = "common.continue";

    [Authored] SceneObject m_activeGroup = null!;
    [Authored] DartNightTrackView m_track = null!;
    [Authored] DartNightStreakView m_streak = null!;
    [Authored] DartNightRankingView m_ranking = null!;
    [Authored] SceneObject m_completedGroup = null!;
    [Authored] RankBadge m_completeRank = null!;
    [Authored] UIRewardItem m_rankReward = null!;
    [Authored] SceneObject m_noRewards = null!;
    [Authored] SceneObject m_claimButton = null!;
    [Authored] LocalizedText m_claimLabel = null!;
    [Authored] SceneObject m_claimBadge = null!;
    [Authored] Text m_claimCountText = null!;

    /// <summary>Make room for the claim button.</summary>
    [Authored] List<DartNightClaimLayout> m_claimLayouts = [];

    /// <summary>The claim button and the close button: nobody leaves without what they have earned.</summary>
    [Callable]
    public void OnClaimClicked()
    {
        if (Feature.IsEnded) MenuFlows.Enqueue<DartNightEndRewardSequence>(isForced: true);
        else MenuFlows.Enqueue<DartNightRewardSequence>(isForced: true);
        Close();
    }

    [Callable]
    public void ShowInfo() => Hub.DartNightInfoUI.Show();

    protected override void Refresh()
    {
        bool isEnded = Feature.IsEnded;
        m_activeGroup.SetActive(!isEnded);
        m_completedGroup.SetActive(isEnded);
        if (isEnded) ShowFinalRank(Feature.GetPlayerRank());
        m_track.Show(Feature.Track, Feature.PlayerScore);
        m_streak.Show(Feature.Multipliers, Feature.StreakWins);
        ShowClaim(isEnded, isEnded ? 0 : Feature.GetClaimableSteps().Count);
        m_ranking.Show(Feature.GetLeaderboard());
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        Feature.NotifyScreenClosed(animationFinished: !m_track.IsAnimating);
    }

    void ShowFinalRank(int rank)
    {
        var rewards = Feature.GetRankReward(rank);
        m_completeRank.Show(rank);
        m_noRewards.SetActive(rewards.Count == 0);
        m_rankReward.Owner.SetActive(rewards.Count > 0);
        if (rewards.Count > 0) m_rankReward.SetData(rewards[0], showParticle: true);
    }

    void ShowClaim(bool isEnded, int steps)
    {
        bool hasButton = isEnded || steps > 0;
        m_claimButton.SetActive(hasButton);
        m_claimLabel.Key = isEnded && Feature.GetEndRewards().Count == 0 ? ContinueLabelKey : ClaimLabelKey;
        m_claimBadge.SetActive(steps > 0);
        m_claimCountText.Value = $"{steps}";
        foreach (var layout in m_claimLayouts) layout.Apply(hasButton);
    }
}

/// <summary>Shortens a panel that hangs from its top while the claim button is shown below it.</summary>
public sealed class DartNightClaimLayout
{
    float? m_restHeight;

    [Authored] public Rect Target { get; set; } = null!;

    /// <summary>How far the lower edge moves up.</summary>
    [Authored] public float Rise { get; set; }

    public void Apply(bool claim) =>
        Target.SizeDelta = Target.SizeDelta with { Y = (m_restHeight ??= Target.SizeDelta.Y) - (claim ? Rise : 0) };
}
