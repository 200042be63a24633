using Core.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.RoadRunner;

/// <summary>Lets the ring around the menu button climb after a win, step by step.</summary>
public sealed class RoadRunnerEventProgressAnimator : ProgressRingAnimator
{
    const int MaxStepsPerAnimation = 64;

    [Authored] RoadRunnerProgressFaceMode m_mode;
    [Authored] RoadRunnerEventProgressBar m_progressBar = null!;
    [Authored] RewardHitFeedback m_stepCompletedHit = null!;
    [Authored] Feedback? m_stepCompletedFeedback;

    /// <summary>Seconds for a whole ring: the first of a climb, the decrease for each further one, and the minimum.</summary>
    [Authored] float m_startStepDurationMax = 1.5f, m_stepDurationDecreasePerStep = 1, m_stepDurationMin = 0.5f;

    [Authored] float m_nonStepCompletingStartDelay = 0.15f, m_stepCompletedHoldDuration = 0.25f;

    (RoadRunnerProgress At, string? EventId)? m_shownLive;

    static RoadRunnerEventController Run => RoadRunnerEventController.Instance;

    public override bool IsAlwaysVisible => m_mode == RoadRunnerProgressFaceMode.AlwaysVisible;

    public override void OnEnable()
    {
        m_shownLive = null;
        if (!IsAlwaysVisible) HideImmediate();
    }

    public override void OnUpdate()
    {
        if (IsAlwaysVisible && !IsPlaying) ShowLive();
    }

    /// <summary>Takes the ring over for a climb.</summary>
    /// <param name="inSeconds">A ring that fades in is fully there after this time.</param>
    /// <returns>The run, for <see cref="ClimbAndDismiss"/>.</returns>
    public int ShowIn(RoadRunnerProgress from, float inSeconds)
    {
        if (!IsActiveAndEnabled || Run.Ladder.StepCount == 0) return NoRun;
        m_shownLive = null;
        int run = BeginRun(inSeconds);
        m_progressBar.Snap(from);
        return run;
    }

    /// <param name="iconsDuration">The fills are stretched to last at least as long as icons keep landing.</param>
    public async Promise ClimbAndDismiss(int run, RoadRunnerProgress from, float iconsDuration)
    {
        if (IsRunCurrent(run) && await AnimateAsync(run, from, iconsDuration)) await EndRunAsync(run);
    }

    /// <summary>A whole climb, when there is no icon to wait for.</summary>
    public async Promise PlayAsync(RoadRunnerProgress from, float fillStartDelay, float iconsDuration)
    {
        int run = ShowIn(from, fillStartDelay);
        if (await PauseAsync(DelayOfClimb(fillStartDelay), run)) await ClimbAndDismiss(run, from, iconsDuration);
    }

    /// <summary>A win that is yet to be collected isn't shown.</summary>
    void ShowLive()
    {
        var live = (At: Run.Unseen.CollectFrom ?? Run.Progress, Run.EventId);
        if (m_shownLive == live) return;
        m_shownLive = live;
        ShowImmediate();
        m_progressBar.Snap(live.At);
    }

    /// <summary>One fill for each step between two places of the ladder.</summary>
    List<(int Step, int Wins, float Seconds)> PlanFills(RoadRunnerLadder ladder, RoadRunnerProgress from, RoadRunnerProgress to)
    {
        List<(int, int, float)> fills = [];
        long left = ladder.ToRunningTotal(to) - ladder.ToRunningTotal(from);
        var (step, wins, perRing) = (Math.Max(0, from.Step), Math.Max(0, from.Wins), m_startStepDurationMax);
        for (; left > 0 && ladder.HasStep(step) && fills.Count < MaxStepsPerAnimation; step++)
        {
            int required = ladder.RequiredAt(step), increase = (int)Math.Clamp(Math.Min(left, required - wins), 0, required);
            fills.Add((step, wins + increase, perRing * increase / required));
            (left, wins, perRing) = (left - increase, 0, MathF.Max(perRing - m_stepDurationDecreasePerStep, m_stepDurationMin));
        }

        return fills;
    }

    /// <returns>Whether the run is still the current one.</returns>
    async Promise<bool> AnimateAsync(int run, RoadRunnerProgress from, float iconsDuration)
    {
        var ladder = Run.Ladder;
        var fills = PlanFills(ladder, from, Run.Progress);
        float total = fills.Sum(static fill => fill.Seconds), stretch = total > 0.001f ? MathF.Max(1, iconsDuration / total) : 1;
        foreach (var (step, wins, seconds) in fills)
        {
            int required = ladder.RequiredAt(step);
            if (wins < required && !await PauseAsync(m_nonStepCompletingStartDelay, run)) return false;
            m_progressBar.SetProgress(MathF.Min(1, wins / (float)required), wins, animated: true, duration: seconds * stretch);
            await m_progressBar.ProgressHandle;
            if (!IsRunCurrent(run)) return false;
            if (wins < required) break;

            m_stepCompletedHit.PlayHit();
            m_stepCompletedFeedback?.Play();
            if (!await PauseAsync(m_stepCompletedHoldDuration, run)) return false;
            if (ladder.HasStep(step + 1)) await m_progressBar.BindDelayed(step + 1);
            if (!IsRunCurrent(run)) return false;
            m_progressBar.Snap(new RoadRunnerProgress(step + 1, 0));
        }

        return true;
    }
}

/// <summary>When the ring around the ladder's menu button is seen.</summary>
public enum RoadRunnerProgressFaceMode
{
    /// <summary>The face fades in for a climb, and out after it.</summary>
    Switching = 0,

    AlwaysVisible = 1,
}
