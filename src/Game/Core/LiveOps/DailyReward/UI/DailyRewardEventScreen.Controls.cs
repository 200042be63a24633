using System.Numerics;
using Engine.UI;

namespace Core.LiveOps.DailyReward.UI;

/// <summary>What stands around the cards: the buttons, the instruction and the shadow over the board.</summary>
public sealed partial class DailyRewardEventScreen
{
    readonly List<TweenHandle> m_buttonPopTweens = [];

    [Authored] SceneObject m_closeButton = null!, m_continueButton = null!, m_adButton = null!;
    [Authored] float m_bottomButtonsPopDuration = 0.3f, m_bottomButtonsPopFromScale = 0.4f;
    [Authored] EaseSelector m_bottomButtonsPopEase = JTEase.OutBack;
    [Authored] CanvasGroup m_descriptionCanvasGroup = null!, m_shadowCanvasGroup = null!;
    [Authored] float m_descriptionFadeDuration = 0.25f, m_shadowFadeDuration = 0.3f;
    [Authored] EaseSelector m_descriptionFadeEase = JTEase.InOutQuad, m_shadowFadeEase = JTEase.InOutQuad;

    TweenHandle m_descriptionTween, m_shadowTween;

    bool IsAdOffered => m_adPickAvailable && Feature.CanUnlockBonusPick && m_bonusCardPositions.Count >= BoardCount - 1;

    public void RefreshDescription(bool choosing)
    {
        if (!IsAnimating) SetDescription(choosing ? 1 : 0, duration: 0);
    }

    static void Fade(CanvasGroup group, ref TweenHandle tween, float alpha, float duration, JTEase ease)
    {
        tween.Kill();
        if (duration > 0) tween = group.JTAlpha(alpha, duration, ease);
        else group.Alpha = alpha;
    }

    static void KillAll(List<TweenHandle> tweens)
    {
        // A continuation may run at once and change the list.
        TweenHandle[] running = [.. tweens];
        tweens.Clear();
        foreach (var tween in running) tween.Kill();
    }

    void SetDescription(float alpha, float duration) =>
        Fade(m_descriptionCanvasGroup, ref m_descriptionTween, alpha, duration, m_descriptionFadeEase);

    void SetShadow(float alpha, float duration) =>
        Fade(m_shadowCanvasGroup, ref m_shadowTween, alpha, duration, m_shadowFadeEase);

    void KillTweens()
    {
        KillAll(m_cardTweens);
        KillAll(m_buttonPopTweens);
        m_descriptionTween.Kill();
        m_shadowTween.Kill();
    }

    void RefreshActionButtons()
    {
        var phase = Phase;
        m_closeButton.SetActive(phase switch
        {
            BoardPhase.Choosing => m_closeAllowedBeforePick || !Feature.CanSelectCard,
            BoardPhase.Revealed => IsAdOffered,
            _ => phase != BoardPhase.BonusRevealed,
        });
        RefreshDescription(choosing: phase is BoardPhase.Choosing or BoardPhase.BonusChoosing);
        if (m_revealRunning) return;
        RefreshBottomButtons();
        foreach (var card in m_cards) card.SetLocked(phase == BoardPhase.BonusLocked);
    }

    void RefreshBottomButtons()
    {
        bool adOffered = Phase is BoardPhase.Revealed or BoardPhase.BonusLocked && IsAdOffered;
        ShowBottomButton(m_continueButton, IsFaceUp);
        ShowBottomButton(m_adButton, adOffered);
        if (!adOffered) return;
        m_bonusOfferShownThisOpening = true;
        Feature.MarkBonusOfferShown();
    }

    void HideBottomButtons()
    {
        KillAll(m_buttonPopTweens);
        m_continueButton.SetActive(false);
        m_adButton.SetActive(false);
    }

    /// <summary>One that is shown already doesn't pop in again.</summary>
    void ShowBottomButton(SceneObject button, bool shown)
    {
        if (button.ActiveSelf == shown) return;
        button.SetActive(shown);
        if (!shown) return;
        button.LocalScale = new Vector3(m_bottomButtonsPopFromScale);
        m_buttonPopTweens.Add(button.JTScale(Vector3.One, m_bottomButtonsPopDuration, m_bottomButtonsPopEase));
    }
}
