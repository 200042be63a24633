using System.Numerics;
using Engine.UI;

namespace Core.LiveOps.RoadRunner;

/// <summary>The upright bar of one step, with a segment for each win and the running total on a badge at its top.</summary>
public sealed class RoadRunnerProgressSegments : Component
{
    /// <summary>More lines than this would hide the bar.</summary>
    const int MaxSegments = 56;

    readonly List<SceneObject> m_lines = [];

    [Authored] Image m_fill = null!;
    [Authored] SceneObject m_lineTemplate = null!, m_reachedBadge = null!;
    [Authored] Text m_requirementText = null!;

    TweenHandle m_tween;

    public float Height => m_fill.Rect.Height;

    public override void OnDisable() => m_tween.Kill();

    public void Rebuild(RoadRunnerLadder ladder, int step, int segments)
    {
        foreach (var line in m_lines) line.Destroy();
        m_lines.Clear();
        for (int i = 1; i < segments && segments <= MaxSegments; i++)
        {
            var line = m_lineTemplate.Clone(m_lineTemplate.Parent);
            line.Get<Rect>()!.AnchoredPosition = new Vector2(0, Height * i / segments);
            line.SetActive(true);
            m_lines.Add(line);
        }

        m_requirementText.Value = $"{ladder.GetCumulativeWinStreak(step)}";
    }

    /// <param name="isClaimed">The badge then leaves its place to a tick.</param>
    public void ShowReached(bool isReached, bool isClaimed = false)
    {
        m_reachedBadge.SetActive(isReached);
        m_requirementText.Owner.SetActive(!isClaimed);
    }

    public void SetFill(float fill)
    {
        m_tween.Kill();
        m_fill.FillAmount = fill;
    }

    public TweenHandle FillTo(float fill, float duration, JTEase ease = JTEase.OutQuad)
    {
        m_tween.Kill();
        return m_tween = m_fill.JTFillAmount(fill, duration, ease);
    }
}
