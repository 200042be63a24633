using System.Numerics;
using Engine.Animation;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.RoadRunner;

/// <summary>The lighthouse, a floor for each step. It opens at the player's floor, and travels there if that is new.</summary>
public sealed class RoadRunnerScreen : LiveOpsPopup<RoadRunnerEventController>
{
    /// <summary>The share of the window's height at which the player's floor stands.</summary>
    const float EyeLevel = 0.42f;

    readonly List<RoadRunnerStepEntry> m_spawned = [];

    [Authored] ScrollView m_scroll = null!;
    [Authored] SceneObject m_stepEntryPrefab = null!, m_stepsContainer = null!;
    [Authored] Rect m_foot = null!, m_lamp = null!, m_reachedStepAnchor = null!;
    [Authored] SceneObject m_lampLight = null!;
    [Authored] LocalizedText m_rule = null!;
    [Authored] Tooltip m_tooltip = null!;
    [Authored] Animator m_markerAnimator = null!;
    [Authored] string m_markerMoveTrigger = "Move";

    /// <summary>Shown instead of the run's ladder, for trying one out.</summary>
    [Authored] RoadRunnerConfig? m_configOverride;

    [Authored] float m_topSpacerHeight = 300, m_stepTravelDuration = 1, m_introTravelDuration = 3;

    string? m_builtFor;
    (float From, float To, float Duration, bool MovesMarker)? m_travel;
    float m_travelled;

    public IReadOnlyList<RoadRunnerStepEntry> Entries => m_spawned;

    RoadRunnerLadder Ladder => m_configOverride != null ? RoadRunnerLadder.From(m_configOverride) : Feature.Ladder;
    float FloorHeight => m_stepEntryPrefab.Get<Rect>()!.Height;
    int ReachedStepIndex => ClampStep(Feature.CurrentStep);

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (m_travel is not var (from, to, duration, movesMarker)) return;
        m_travelled += Time.UnscaledDelta;
        float t = MathF.Min(1, m_travelled / duration), floor = float.Lerp(from, to, t * t * (3 - 2 * t));
        LookAt(floor);
        if (movesMarker) PlaceMarker(floor);
        if (t >= 1) EndTravel();
    }

    [Callable]
    public void OnCloseClicked()
    {
        Feature.NotifyScreenClosed(animationFinished: m_travel == null);
        Close();
    }

    [Callable]
    public void OnInfoClicked() => Hub.RoadRunnerInfoUI.Show();

    public void ScrollToStep(int index) => LookAt(ClampStep(index));

    /// <summary>The marker rises from one floor to another, and the view with it.</summary>
    /// <returns>Whether anything moves.</returns>
    public bool PlayStepTravel(int fromStep, int toStep)
    {
        var (from, to) = (ClampStep(fromStep), ClampStep(toStep));
        if (from == to) return false;
        m_markerAnimator.SetTrigger(m_markerMoveTrigger);
        Travel(from, to, m_stepTravelDuration, movesMarker: true);
        return true;
    }

    protected override void Refresh()
    {
        if (m_spawned.Count == 0 || m_builtFor != Feature.EventId) Build();
        foreach (var entry in m_spawned) entry.Refresh();
        bool isLit = m_spawned.Count > 0 && Feature.CurrentStep >= m_spawned.Count;
        m_lampLight.SetActive(isLit);
        m_rule.Key = isLit ? "road_runner.lit" : "road_runner.rule";
        if (m_travel == null) PlaceMarker(ReachedStepIndex);
        Feature.AcknowledgeStart();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        if (!Feature.IsFeatureEnabled) Feature.NotifyScreenClosed(animationFinished: m_travel == null);
        m_tooltip.Hide();
        EndTravel();
        Clear();
    }

    void Build()
    {
        Clear();
        var (ladder, unseen, at) = (Ladder, Feature.Unseen, Feature.Progress);
        if (ladder.StepCount == 0)
        {
            Log.Warning("[RoadRunner] No RoadRunnerConfig (or no steps authored) — the building is empty.");
            return;
        }

        m_builtFor = Feature.EventId;
        for (int i = 0; i < ladder.StepCount; i++)
        {
            var entry = m_stepEntryPrefab.Clone(m_stepsContainer).Get<RoadRunnerStepEntry>()!;
            entry.Get<Rect>()!.AnchoredPosition = new Vector2(0, MiddleOf(i));

            // What floats up from a chest passes in front of the floor above.
            entry.Owner.SiblingIndex = 0;
            entry.Bind(ladder, i, m_tooltip, unseen.Win ? at with { Wins = at.Wins - 1 } : at);
            m_spawned.Add(entry);
        }

        float top = m_foot.Height + m_spawned.Count * FloorHeight;
        m_lamp.AnchoredPosition = new Vector2(0, top);
        m_scroll.Content.Height = top + m_lamp.Height + m_topSpacerHeight;
        ScrollToStep(ReachedStepIndex);
        PlaceMarker(ReachedStepIndex);
        if (unseen.IntroScroll) Travel(m_spawned.Count + 0.5f, ReachedStepIndex, m_introTravelDuration, movesMarker: false);
        else if (unseen.StepFrom is { } from) PlayStepTravel(from, ReachedStepIndex);
        (unseen.IntroScroll, unseen.Win, unseen.StepFrom, unseen.CollectFrom) = (false, false, null, null);
    }

    void Clear()
    {
        foreach (var entry in m_spawned) entry.Owner.Destroy();
        m_spawned.Clear();
        m_builtFor = null;
    }

    void Travel(float fromFloor, float toFloor, float duration, bool movesMarker)
    {
        (m_travel, m_travelled, m_scroll.Vertical) = ((fromFloor, toFloor, duration, movesMarker), 0, false);
        LookAt(fromFloor);
        if (movesMarker) PlaceMarker(fromFloor);
    }

    void EndTravel() => (m_travel, m_scroll.Vertical) = (null, true);

    int ClampStep(int index) => Math.Clamp(index, 0, Math.Max(0, m_spawned.Count - 1));

    float MiddleOf(float floor) => m_foot.Height + (floor + 0.5f) * FloorHeight;

    void PlaceMarker(float floor) =>
        m_reachedStepAnchor.AnchoredPosition = m_reachedStepAnchor.AnchoredPosition with { Y = MiddleOf(floor) };

    /// <summary>
    /// The content is anchored to the window's bottom, so it is moved down by the part that should lie below the window.
    /// </summary>
    void LookAt(float floor)
    {
        float window = m_scroll.Viewport.Height, hidden = MathF.Max(0, m_scroll.Content.Height - window);
        m_scroll.Stop();
        m_scroll.Content.AnchoredPosition = new Vector2(0, -Math.Clamp(MiddleOf(floor) - window * EyeLevel, 0, hidden));
    }
}
