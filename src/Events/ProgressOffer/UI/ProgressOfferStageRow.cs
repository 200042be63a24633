using System.Numerics;
using Core.Texts;
using Core.UI;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.LiveOps.ProgressOffer;

/// <summary>One stage of the track: the progress towards it, its reward, and the button that claims it.</summary>
public sealed class ProgressOfferStageRow : Component
{
    [Authored] Text m_requirementText = null!;
    [Authored] Text m_requirementTextBig = null!;
    [Authored] Slider m_progressBar = null!;
    [Authored] Text m_progressBarText = null!;
    [Authored] UIRewardItem m_reward = null!;
    [Authored] SceneObject m_rewardTick = null!;
    [Authored] SceneObject m_lockOverlay = null!;
    [Authored] SceneObject m_claimableOverlay = null!;
    [Authored] SceneObject m_claim = null!, m_lockedClaim = null!;
    [Authored] Button m_claimButton = null!;
    [Authored] Feedback? m_lockedFeedback;
    [Authored] float m_lockIconShakeStrength = 30, m_lockIconShakePeriod = 0.12f, m_lockIconShakeDuration = 0.6f;

    ViewData m_data;
    TweenHandle m_lockShake;

    /// <summary>Called with the stage's index and the position of its reward.</summary>
    public Action<int, Vector3>? ClaimClicked { get; set; }

    public void Bind(ViewData data)
    {
        m_data = data;
        StopLockShake();
        var (_, requirement, rewards) = data.Stage;
        bool isAhead = !data.Reached && !data.Claimed;
        m_requirementText.Value = m_requirementTextBig.Value = Loc.Get("progress_offer.win_levels", ("n", requirement));
        m_requirementText.Owner.SetActive(isAhead);
        m_requirementTextBig.Owner.SetActive(data.Claimed);
        m_progressBar.Owner.SetActive(isAhead);
        m_progressBar.Value = data.Wins / (float)requirement;
        m_progressBarText.Value = $"{data.Wins}/{requirement}";
        m_claimableOverlay.SetActive(data.Claimable);
        m_claim.SetActive(data.Purchased);
        m_lockedClaim.SetActive(!data.Purchased);
        m_claimButton.Interactable = !data.Claimed;
        m_lockOverlay.SetActive(!data.Purchased);
        m_rewardTick.SetActive(data.Claimed);
        m_reward.Owner.SetActive(rewards.Count > 0 && !data.Claimed);
        if (rewards.Count > 0) m_reward.SetData(rewards[0]);
    }

    [Callable]
    public void OnClaimClicked()
    {
        if (m_data is { Purchased: true, Claimable: true })
        {
            ClaimClicked?.Invoke(m_data.Stage.Index, m_reward.Owner.Position);
            return;
        }

        if (!m_data.Purchased) ShakeLockIconAsync().Forget();
        UIController.Instance!.ShowWarningText(m_data.Purchased
            ? Loc.Get("progress_offer.win_n_levels_to_claim", ("n", m_data.Stage.Requirement - m_data.Wins))
            : Loc.Get("progress_offer.buy_to_claim"));
    }

    async Promise ShakeLockIconAsync()
    {
        StopLockShake();
        m_lockedFeedback?.Play();
        m_lockShake = m_lockOverlay.JTShakeLocalRotation(
            Vector3.UnitZ * m_lockIconShakeStrength, m_lockIconShakePeriod, m_lockIconShakeDuration, JTEase.Linear, JTEase.OutQuad);
        await m_lockShake;
        if (this != null) m_lockOverlay.LocalRotation = Quaternion.Identity;
    }

    void StopLockShake()
    {
        m_lockShake.Kill();
        m_lockOverlay.LocalRotation = Quaternion.Identity;
    }

    /// <param name="Wins">No more than the stage needs.</param>
    public readonly record struct ViewData(ProgressOfferStage Stage, int Wins, bool Claimed, bool Purchased)
    {
        public bool Reached => Wins >= Stage.Requirement;

        public bool Claimable => Reached && !Claimed;
    }
}
