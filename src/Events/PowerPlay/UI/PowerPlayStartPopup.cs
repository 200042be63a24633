using Core.Analytics;
using Core.Economy;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using Engine.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>Invites the player to a session, or counts down the pause before the next.</summary>
public sealed class PowerPlayStartPopup : LiveOpsPopup<PowerPlayEventController>
{
    [Authored] SceneObject m_regularLayout = null!, m_cooldownLayout = null!;
    [Authored] Text m_infoText = null!, m_sessionsWonText = null!;
    [Authored] RankRewardPreview m_firstPrize = null!;
    [Authored] UIRewardItem m_joinBonus = null!;
    [Authored] SceneObject m_joinBonusCard = null!;
    [Authored] Tooltip m_rewardTooltip = null!;

    protected override bool IsInvitation => true;

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (IsOpen && !IsClosing && m_cooldownLayout.ActiveSelf != Feature.IsOnCooldown) Refresh();
    }

    [Callable]
    public void OnPlayClicked()
    {
        if (!Feature.CanStartSession)
        {
            Feature.NotifyStartPopupCloseClicked();
            Close();
            return;
        }

        Feature.NotifyStartPopupJoinClicked();
        Close();
        var bonus = Feature.StartSession(PowerPlayEventController.JoinSurfaceStartPopup);
        Hub.PowerPlayResults.Show(bonus, onClaim: null, OpenRace, PowerPlayEventController.JoinBonus);
    }

    [Callable]
    public void OnExitClicked()
    {
        Feature.NotifyStartPopupCloseClicked();
        Close();
        Feature.SuppressStartPopup();
    }

    protected override void Refresh()
    {
        m_regularLayout.SetActive(!Feature.IsOnCooldown);
        m_cooldownLayout.SetActive(Feature.IsOnCooldown);
        m_infoText.Value = Loc.Get(
            "power_play.start_info", ("n", Feature.BotCount), ("m", Feature.Settings.SessionDurationMinutes));
        m_sessionsWonText.Value = LastResult is { } rank
            ? Loc.Get("power_play.last_place", ("n", rank))
            : Loc.Get("power_play.sessions_won", ("n", Feature.WonSessionCount), ("m", Feature.MaxWinCount));
        m_firstPrize.Show(Feature.Settings.Race.GetRankReward(1), m_rewardTooltip);
        int minutes = Feature.Settings.JoinInfiniteLivesMinutes;
        m_joinBonusCard.SetActive(minutes > 0);
        m_joinBonus.SetData(GameResourceType.InfiniteLives, minutes);
        Feature.AcknowledgeStartPopup();
    }

    static void OpenRace()
    {
        TimedRewards.ActivateAllBanked();

        // The popup also closes with the program.
        if (UIController.Instance != null && Feature.IsSessionLive) Hub.PowerPlayUI.Show(true, OpenCause.Auto);
    }
}
