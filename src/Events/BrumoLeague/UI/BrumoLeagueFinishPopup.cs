using System.Numerics;
using Core.Texts;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.BrumoLeague;

/// <summary>Closes a week: the old cup gives way to the new one, and the prize of the rank is handed over.</summary>
public sealed class BrumoLeagueFinishPopup : RewardResultsPopup
{
    [Authored] PopupRole m_role;
    [Authored] BrumoLeagueTierView m_tierView = null!;
    [Authored] BrumoLeagueLadderView m_ladder = null!;
    [Authored] Text m_headerText = null!, m_statusText = null!, m_pointsText = null!, m_claimText = null!;
    [Authored] RankBadge m_rankBadge = null!;
    [Authored] SceneObject m_standing = null!, m_missedNote = null!, m_prizeCard = null!;

    /// <summary>
    /// Headline, cup, name and ladder; lowered by <see cref="m_dropWithoutRewards"/> when nothing is handed over.
    /// </summary>
    [Authored] Rect m_stage = null!;

    [Authored] Rect m_frame = null!;
    [Authored] float m_frameHeight = 1030, m_frameHeightWithoutRewards = 750, m_dropWithoutRewards = 130;
    [Authored] float m_ladderY = -278, m_ladderYWithoutStatus = -232;
    [Authored] SceneObject m_cup = null!;
    [Authored] SceneObject m_confetti = null!;

    /// <summary>Rays, balloons and the like, which a fall to a lower league does without.</summary>
    [Authored] List<SceneObject> m_festive = [];

    /// <summary>For the headline of such a fall.</summary>
    [Authored] TextStyle m_plainLettering = null!;

    [Authored] float m_lowerCupScale = 0.72f;

    /// <summary>How many places of the highest league, which leads no further up, are praised for more than staying.</summary>
    [Authored] int m_podiumPlaces;

    [Authored] Feedback? m_cheerFeedback, m_rankDownFeedback, m_swapFeedback;
    [Authored] float m_swapDelay = 0.55f, m_swapOutSeconds = 0.22f, m_swapInSeconds = 0.5f;

    TextStyle? m_festiveLettering;
    TextGradient? m_festiveGradient;

    static BrumoLeagueService League => BrumoLeagueService.Instance;

    /// <summary>The week has ended in a lower league.</summary>
    bool IsFall => m_role == PopupRole.Result && League.ResultToTier < League.ResultFromTier;

    float CupScale => IsFall ? m_lowerCupScale : 1;

    public override void OnCreate()
    {
        base.OnCreate();
        (m_festiveLettering, m_festiveGradient) = (m_headerText.Style, m_headerText.Gradient);
    }

    protected override void OnOpen(ResultsShowing results)
    {
        base.OnOpen(results);
        bool isResult = m_role == PopupRole.Result, hasRewards = results.Rewards.Count > 0;
        var outcome = isResult && !League.ResultRewardsFirst ? League.ResultOutcome : BrumoLeagueOutcome.None;
        var (header, status) = outcome switch
        {
            _ when !isResult => ("league.finish.rewards", null),
            _ when League.ResultRewardsFirst => ("league.finish.new_league", null),
            BrumoLeagueOutcome.RankUp => ("league.finish.rank_up", "league.status.rank_up"),
            BrumoLeagueOutcome.RankDown => ("league.finish.rank_down", "league.status.rank_down"),
            BrumoLeagueOutcome.Stayed when !BrumoLeagueTiers.CanPromote(League.ResultToTier) && League.ResultRank <= m_podiumPlaces
                => ("league.finish.top", null),
            _ => ("league.finish.stayed", null),
        };
        m_headerText.Value = Loc.Get(header);
        (m_headerText.Style, m_headerText.Gradient) = IsFall ? (m_plainLettering, null) : (m_festiveLettering, m_festiveGradient);
        foreach (var part in m_festive) part.SetActive(!IsFall);
        m_statusText.Owner.SetActive(status != null);
        if (status != null) m_statusText.Value = Loc.Get(status);
        m_ladder.Get<Rect>()!.AnchoredPosition = new Vector2(0, status != null ? m_ladderY : m_ladderYWithoutStatus);
        bool wasAway = League.ResultByInactivity || (isResult && League.ResultRewardsFirst);
        m_missedNote.SetActive(wasAway);
        m_standing.SetActive(!wasAway);
        m_rankBadge.Show(League.ResultRank);
        m_pointsText.Value = NumberFormat.Grouped(League.ResultPoints);
        m_prizeCard.SetActive(hasRewards);
        m_frame.SizeDelta = m_frame.SizeDelta with { Y = hasRewards ? m_frameHeight : m_frameHeightWithoutRewards };
        m_claimText.Value = Loc.Get(hasRewards ? "common.claim" : "common.continue");
        m_stage.AnchoredPosition = new Vector2(0, hasRewards ? 0 : -m_dropWithoutRewards);

        m_confetti.SetActive(false);
        m_cup.LocalScale = new Vector3(CupScale);
        m_tierView.Show(League.ResultFromTier);
        m_ladder.Show(League.ResultFromTier);
        RunGuarded(() => AnnounceAsync(League.ResultFromTier, isResult ? League.ResultToTier : League.ResultFromTier, hasRewards));
    }

    async Promise AnnounceAsync(BrumoLeagueTier from, BrumoLeagueTier to, bool hasRewards)
    {
        int showing = Showing;
        if (to != from)
        {
            await Promise.Wait(m_swapDelay);
            if (!IsStillShowing(showing)) return;
            m_swapFeedback?.Play();
            await m_cup.JTScale(Vector3.Zero, m_swapOutSeconds, JTEase.InBack);
            if (!IsStillShowing(showing)) return;
            m_tierView.Show(to);
            m_ladder.Show(to, m_swapInSeconds);
            _ = m_cup.JTScale(new Vector3(CupScale), m_swapInSeconds, to > from ? JTEase.OutBack : JTEase.OutBounce);
        }

        bool cheers = to > from || (to == from && hasRewards);
        m_confetti.SetActive(cheers);
        (cheers ? m_cheerFeedback : to < from ? m_rankDownFeedback : m_swapFeedback)?.Play();
    }

    public enum PopupRole
    {
        Result = 0,

        /// <summary>The prize alone, ahead of the tier that missed weeks have left.</summary>
        Rewards = 1,
    }
}
