using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.RoadRunner;

/// <summary>Slides into the success popup, adds the win to the step's bar, says when one more will do, and leaves again.</summary>
public sealed class RoadRunnerSuccessProgress : Component
{
    [Authored] AnimationGroup m_panel = null!;
    [Authored] RoadRunnerProgressSegments m_bar = null!;
    [Authored] Text m_passedStepRequirementText = null!;

    /// <summary>Stubs of the bar that show that the ladder goes on below and above this step.</summary>
    [Authored] SceneObject m_progressStart = null!, m_progressEnd = null!;

    /// <summary>Slides in when it is switched on.</summary>
    [Authored] SceneObject m_lastLevel = null!;

    /// <summary>Above this running total a bar has no lines between its wins; 0 keeps them on all steps.</summary>
    [Authored] int m_hideSegmentLinesAfterStep = 56;

    [Authored] Feedback? m_completedFeedback;
    [Authored] float m_slideDuration = 0.75f, m_fillDuration = 0.5f, m_lastLevelSlideDuration = 0.35f, m_holdDuration = 0.5f;

    int m_playToken;

    static RoadRunnerEventController Run => RoadRunnerEventController.Instance;

    public override void OnEnable()
    {
        m_lastLevel.SetActive(false);
        bool isShown = Run.IsSuccessProgressUnlocked && Run.HasEvent;
        m_panel.Owner.SetActive(isShown);
        if (isShown) PlayAsync(++m_playToken).Forget();
    }

    public override void OnDisable() => m_playToken++;

    void ShowStep(RoadRunnerLadder ladder, int step)
    {
        bool hidesLines = m_hideSegmentLinesAfterStep >= 1 && ladder.GetCumulativeWinStreak(step) > m_hideSegmentLinesAfterStep;
        m_bar.Rebuild(ladder, step, segments: hidesLines ? 1 : ladder.RequiredAt(step));
        m_passedStepRequirementText.Value = $"{ladder.GetCumulativeWinStreak(step - 1)}";
        m_progressStart.SetActive(step > 0);
        m_progressEnd.SetActive(step < ladder.StepCount - 1);
    }

    async Promise PlayAsync(int token)
    {
        var (ladder, at, completed) = (Run.Ladder, Run.Progress, Run.Unseen.CompletedStep);
        Run.Unseen.CompletedStep = null;
        int step = Math.Clamp(completed ?? at.Step, 0, ladder.StepCount - 1), required = ladder.RequiredAt(step);
        bool wasReached = completed == null && at.Step > step;
        bool isOneWinShort = at.Step == step && at.Wins + 1 == required && Run.HasActiveEvent;
        float fill = ladder.FillOf(step, at);
        ShowStep(ladder, step);
        m_bar.ShowReached(wasReached);
        m_bar.SetFill(wasReached ? 1 : MathF.Max(0, fill - 1f / required));

        await Promise.Wait(m_slideDuration);
        if (token != m_playToken) return;
        await m_bar.FillTo(fill, m_fillDuration);
        if (token != m_playToken) return;
        m_bar.ShowReached(at.Step > step);
        if (completed != null) m_completedFeedback?.Play();
        m_lastLevel.SetActive(isOneWinShort);
        await Promise.Wait((isOneWinShort ? m_lastLevelSlideDuration : 0) + m_holdDuration);
        if (token == m_playToken) m_panel.AnimateOut();
    }
}
