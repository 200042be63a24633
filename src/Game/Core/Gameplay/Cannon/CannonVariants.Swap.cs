using System.Collections;
using System.Numerics;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>One cannon sinks out of view and the next one rises.</summary>
public sealed partial class CannonVariants
{
    /// <summary>Shorter slides snap.</summary>
    const float LeastSeconds = 0.001f;

    [Authored] float m_slideDistance = 12;
    [Authored] float m_slideDownDuration = 0.2f;
    [Authored] JTEase m_slideDownEase = JTEase.InBack;
    [Authored] float m_slideUpDuration = 0.3f;
    [Authored] JTEase m_slideUpEase = JTEase.OutBack;

    TweenHandle m_slide;
    bool m_isSliding;
    Routine? m_sequence;

    public bool IsTransitioning => m_sequence is { IsDone: false };

    public void Show(CannonVariant variant)
    {
        if (variant == m_target) return;
        m_target = variant;
        if (!IsActiveAndEnabled)
        {
            Snap(variant);
            return;
        }

        StopSequence();
        m_sequence = StartRoutine(Swap());
    }

    /// <summary>Shows a model at once, without the swap animation.</summary>
    public void Snap(CannonVariant variant)
    {
        StopSequence();
        m_shown = m_target = variant;
        SetRocketActive(true);
        for (int i = 0; i < VariantCount; i++)
        {
            if (!TryGetModel(i, out var model)) continue;
            PutAtRest(i, model);
            model.SetActive(i == (int)variant);
        }

        SyncSpark();
    }

    public void KillSlide()
    {
        if (m_isSliding) m_slide.Dispose();
        m_isSliding = false;
    }

    void StopSequence()
    {
        m_sequence?.Stop();
        m_sequence = null;
        KillSlide();
    }

    IEnumerator Swap()
    {
        if (TryGetModel((int)m_shown, out var old) && old.ActiveSelf)
        {
            if (m_shown == m_target)
            {
                // Requested again while it was sinking.
                yield return Slide(old, m_restPositions[(int)m_shown], m_slideUpDuration, m_slideUpEase);
                yield break;
            }

            var below = Below((int)m_shown);
            float seconds = m_slideDownDuration * WayLeft(old, below);
            if (seconds > LeastSeconds) yield return Slide(old, below, seconds, m_slideDownEase);
            old.SetActive(false);
            PutAtRest((int)m_shown, old);
        }

        m_shown = m_target;
        if (!TryGetModel((int)m_shown, out var next)) yield break;
        next.LocalPosition = Below((int)m_shown);
        if (m_shown == CannonVariant.Piercing) SetRocketActive(true);
        next.SetActive(true);
        SyncSpark();
        yield return Slide(next, m_restPositions[(int)m_shown], m_slideUpDuration, m_slideUpEase);
    }

    Wait Slide(SceneObject model, Vector3 goal, float seconds, JTEase ease)
    {
        KillSlide();
        m_slide = model.JTLocalMove(goal, seconds, ease);
        m_isSliding = true;
        return Wait.Seconds(seconds);
    }

    Vector3 Below(int index) => m_restPositions[index] - Vector3.UnitY * m_slideDistance;

    float WayLeft(SceneObject model, Vector3 goal) =>
        m_slideDistance > 0 ? Math.Clamp((model.LocalPosition.Y - goal.Y) / m_slideDistance, 0, 1) : 1;

    void PutAtRest(int index, SceneObject model)
    {
        model.LocalPosition = m_restPositions[index];
        model.LocalScale = m_restScales[index];
    }
}
