using Engine.UI;
using Foundation.Feedbacks;
using Foundation.Tweening;

namespace Core.LiveOps.RoadRunner;

/// <summary>Slides into the success popup, adds the win to the step's bar, says when one more will do, and leaves again.</summary>
public sealed class RoadRunnerSuccessProgress : Component
{
    [Authored] AnimationGroup m_panel = null!;
    [Authored] RoadRunnerProgressSegments m_bar = null!;
    [Authored] Text m_countText = null!;
    [Authored] SceneObject m_lastLevel = null!;
    [Authored] Feedback? m_completedFeedback;
    [Authored] float m_slideDuration = 0.75f, m_fillDuration = 0.5f, m_holdDuration = 1.2f;

    int m_playToken;

    static RoadRunnerEventController Run => RoadRunnerEventController.Instance;

    public override void OnEnable()
    {
        m_lastLevel.SetActive(false);

        // The win that unlocks the ladder doesn't count yet.
        bool isShown = RoadRunnerEventController.HasInstance && Run.IsUnlocked && Run.HasEvent && Run.PlayerLevel > Run.UnlockLevel;
        m_panel.Owner.SetActive(isShown);
        if (isShown) PlayAsync(++m_playToken).Forget();
    }

    public override void OnDisable() => m_playToken++;

    async Promise PlayAsync(int token)
    {
        var (ladder, at, completed) = (Run.Ladder, Run.Progress, Run.Unseen.CompletedStep);
        Run.Unseen.CompletedStep = null;
        int step = Math.Clamp(completed ?? at.Step, 0, ladder.StepCount - 1), required = ladder.RequiredAt(step);
        bool wasReached = completed == null && at.Step > step;
        float fill = ladder.FillOf(step, at);
        m_bar.Rebuild(ladder, step);
        m_bar.ShowReached(wasReached);
        m_bar.SetFill(wasReached ? 1 : MathF.Max(0, fill - 1f / required));
        m_countText.Value = $"{ladder.GetCumulativeWinStreak(at.Step - 1) + (ladder.HasStep(at.Step) ? at.Wins : 0)}";

        await Promise.Wait(m_slideDuration);
        if (token != m_playToken) return;
        await m_bar.FillTo(fill, m_fillDuration);
        if (token != m_playToken) return;
        m_bar.ShowReached(at.Step > step);
        if (completed != null) m_completedFeedback?.Play();
        m_lastLevel.SetActive(at.Step == step && at.Wins + 1 == required);
        await Promise.Wait(m_holdDuration);
        if (token == m_playToken) m_panel.AnimateOut();
    }
}
