/*
 * Opens and closes the rules panel and, when a tap was armed for the introduction, plays the demo
 * on top of it. OnInfoButtonClicked uses up the armed flag, shows the panel through ShowInfo and
 * then starts PlayTutorialInfoDemoAsync. The demo grows the message box, grants the tutorial
 * invitation and stays running until the bar has finished syncing. It reads m_syncing, which the
 * progress walk sets.
 */
using System.Numerics;
using Core.Texts;
using DorvoBrumo.Referrals;
using Engine.UI;

namespace Core.LiveOps.InviteFriends;

/// <summary>The rules, which unfold from the info button, and the introduction's demo beside them.</summary>
public sealed partial class InviteFriendsScreen
{
    [Authored] SceneObject m_infoView = null!, m_infoPanel = null!, m_tutorialCharacter = null!, m_tutorialMessageBox = null!;
    [Authored] Image m_infoOverlay = null!;
    [Authored] Text m_infoLevelText = null!, m_infoConditionText = null!;
    [Authored] float m_infoOpenFromScale, m_infoOpenDuration = 0.22f, m_tutorialDimAlpha = 0.65f;
    [Authored] float m_tutorialMessageBoxDelay = 0.35f, m_tutorialMessageBoxDuration = 0.3f, m_tutorialInviteDelay = 0.6f;
    [Authored] JTEase m_infoOpenEase = JTEase.OutBack, m_tutorialMessageBoxEase = JTEase.OutBack;

    TweenHandle m_infoOpenTween, m_tutorialMessageBoxTween;

    public event Action? InfoTapped;

    [Authored] public Canvas InfoHighlightCanvas { get; private set; } = null!;

    /// <summary>The next tap on the info button starts the demo.</summary>
    public bool TutorialInfoTapArmed { get; set; }

    public bool TutorialDemoRunning { get; private set; }

    public bool IsInfoShown => m_infoView.IsActive;

    [Callable]
    public void OnInfoButtonClicked()
    {
        bool tutorial = TutorialInfoTapArmed;
        // Cleared at once, so a second tap shows the plain rules and doesn't start the demo again.
        TutorialInfoTapArmed = false;
        // Comes before the demo, because ShowInfo kills the message box tween that the demo
        // starts.
        ShowInfo(true, tutorial);
        if (tutorial) RunGuarded(PlayTutorialInfoDemoAsync);
        InfoTapped?.Invoke();
    }

    [Callable]
    public void OnInfoCloseClicked() => ShowInfo(false, tutorial: false);

    void RefreshTexts()
    {
        int levels = InviteFriendsConfig.ShownConditionLevel;
        // The same number goes into the badge and the sentence, so the two agree.
        m_infoLevelText.Value = $"{levels}";
        m_infoConditionText.Value = Loc.Get("invite_friends.info_3", ("n", levels));
    }

    void ShowInfo(bool show, bool tutorial)
    {
        m_infoOpenTween.Kill();
        m_tutorialMessageBoxTween.Kill();
        m_tutorialCharacter.SetActive(tutorial);
        m_infoView.SetActive(show);
        // Hiding needs no closing animation. It stops the tweens but not a running demo, which
        // goes on to its grant.
        if (!show) return;
        m_infoOverlay.SetAlpha(tutorial ? m_tutorialDimAlpha : 0);
        // Set back on each opening, as the previous one has left the panel at full size.
        m_infoPanel.LocalScale = new Vector3(m_infoOpenFromScale);
        m_infoOpenTween = m_infoPanel.JTScale(Vector3.One, m_infoOpenDuration, m_infoOpenEase);
    }

    /// <summary>The invitation is given even if the rules are closed meanwhile.</summary>
    async Promise PlayTutorialInfoDemoAsync()
    {
        TutorialDemoRunning = true;
        try
        {
            m_tutorialMessageBox.LocalScale = Vector3.Zero;
            m_tutorialMessageBoxTween = m_tutorialMessageBox
                .JTScale(Vector3.One, m_tutorialMessageBoxDuration, m_tutorialMessageBoxEase).SetDelay(m_tutorialMessageBoxDelay);
            // Covers the delay, the growth of the box and a pause to read: 0.35 + 0.3 + 0.6 = 1.25
            // seconds with the default values.
            await Promise.Wait(m_tutorialMessageBoxDelay + m_tutorialMessageBoxDuration + m_tutorialInviteDelay);
            if (!Feature.GrantTutorialInvite())
                Log.Message("[InviteFriendsScreen] Tutorial invite already granted; the bar stays on the live progress.");
            while (IsOpen && m_syncing) await Promise.NextFrame();
        }
        finally { TutorialDemoRunning = false; }
    }
}
