using Engine.UI;

namespace Core.LiveOps.RoadRunner;

/// <summary>A ring of the wins on one step, with the chest that it leads to.</summary>
public sealed class RoadRunnerEventProgressBar : CircularProgressBar
{
    [Authored] Image m_rewardIcon = null!;
    [Authored] RoadRunnerChests m_chests = null!;

    /// <summary>In place of the count once there is no further step.</summary>
    [Authored] SceneObject m_completedTick = null!;

    [Authored] float m_rewardSwapDelay = 0.18f;

    static RoadRunnerLadder Ladder => RoadRunnerEventController.Instance.Ladder;

    public void Snap(RoadRunnerProgress at)
    {
        bool hasStep = Ladder.HasStep(at.Step);
        int required = hasStep ? Ladder.RequiredAt(at.Step) : 1, wins = hasStep ? Math.Clamp(at.Wins, 0, required) : 1;
        Bind(Math.Min(at.Step, Ladder.StepCount - 1));
        SetMaxProgress(required);
        SetProgress(wins / (float)required, wins, animated: false);
        m_completedTick.SetActive(false);
        if (!hasStep) SetCompleted();
    }

    public void Bind(int stepIndex)
    {
        if (Ladder.HasStep(stepIndex)) m_rewardIcon.Sprite = m_chests.Of(Ladder.Steps[stepIndex].Chest, isOpen: false);
    }

    public async Promise BindDelayed(int stepIndex)
    {
        await Promise.Wait(m_rewardSwapDelay);
        if (this != null) Bind(stepIndex);
    }

    public void SetCompleted()
    {
        SetProgressText("");
        m_completedTick.SetActive(true);
    }
}
