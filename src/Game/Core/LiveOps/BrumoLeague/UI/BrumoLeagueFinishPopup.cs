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
    [Authored] Text m_headerText = null!, m_statusText = null!, m_detailText = null!, m_claimText = null!;

    /// <summary>
    /// Headline, cup, name and ladder; lowered by <see cref="m_dropWithoutRewards"/> when nothing is handed over.
    /// </summary>
    [Authored] Rect m_stage = null!;

    [Authored] float m_dropWithoutRewards = 170;
    [Authored] SceneObject m_cup = null!, m_confetti = null!;
    [Authored] Feedback? m_cheerFeedback, m_rankDownFeedback, m_swapFeedback;
    [Authored] float m_swapDelay = 0.55f, m_swapOutSeconds = 0.22f, m_swapInSeconds = 0.5f;

    public enum PopupRole
    {
        Result = 0,

        /// <summary>The prize alone, ahead of the tier that missed weeks have left.</summary>
        Rewards = 1,
    }

    static BrumoLeagueService League => BrumoLeagueService.Instance;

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
            _ => ("league.finish.stayed", (string?)null),
        };
        m_headerText.Value = Loc.Get(header);
        m_statusText.Value = status != null ? Loc.Get(status) : "";
        m_detailText.Value = League.ResultByInactivity || (isResult && League.ResultRewardsFirst)
            ? Loc.Get("league.finish.missed")
            : Loc.Get("league.finish.rank", ("rank", League.ResultRank), ("points", League.ResultPoints));
        m_claimText.Value = Loc.Get(hasRewards ? "common.claim" : "common.continue");
        m_stage.AnchoredPosition = new Vector2(0, hasRewards ? 0 : -m_dropWithoutRewards);

        m_confetti.SetActive(false);
        m_cup.LocalScale = Vector3.One;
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
            _ = m_cup.JTScale(Vector3.One, m_swapInSeconds, to > from ? JTEase.OutBack : JTEase.OutBounce);
        }

        bool cheers = to > from || (to == from && hasRewards);
        m_confetti.SetActive(cheers);
        (cheers ? m_cheerFeedback : to < from ? m_rankDownFeedback : m_swapFeedback)?.Play();
    }
}
