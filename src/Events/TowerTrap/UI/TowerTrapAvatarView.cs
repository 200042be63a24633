using System.Collections;
using System.Numerics;
using Core.LiveOps.Traps;
using Engine.Loop;
using Engine.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>An entrant on the tower, which hops up and falls down. It makes one motion at a time.</summary>
public sealed class TowerTrapAvatarView : TrapAvatarView
{
    [Authored] float m_gravity = 5200, m_maxSpeed = 5000, m_floorHeight = 130;
    [Authored] float m_squashDuration = 0.1f, m_fadeDuration = 0.1f;
    [Authored] Vector3 m_fallShape = new(0.75f, 1.2f, 1);

    /// <summary>A parabola through both ends whose top lies that high above the higher one.</summary>
    public static Vector3 EvaluateJump(Vector3 start, Vector3 end, float height, float t)
    {
        float dy = end.Y - start.Y, top = MathF.Max(height, 0) + MathF.Max(dy, 0), a = top + MathF.Sqrt(top * (top - dy));
        return Vector3.Lerp(start, end, t) with { Y = start.Y + 2 * a * t - (2 * a - dy) * t * t };
    }

    public static float FallTime(float distance, float gravity, float maxSpeed)
    {
        if (distance <= 0 || gravity <= 0 || maxSpeed <= 0) return 0;
        float speedingUp = MathF.Min(distance, maxSpeed * maxSpeed / (2 * gravity));
        return MathF.Sqrt(2 * speedingUp / gravity) + (distance - speedingUp) / maxSpeed;
    }

    public static float FallDistance(float time, float gravity, float maxSpeed)
    {
        if (time <= 0 || gravity <= 0 || maxSpeed <= 0) return 0;
        float speedingUp = MathF.Min(time, maxSpeed / gravity);
        return gravity * speedingUp * speedingUp / 2 + (time - speedingUp) * maxSpeed;
    }

    public void PlayAppear(float delay, float duration) => Play(AppearRoutine(delay, duration));

    /// <summary>Follows an anchor that moves meanwhile.</summary>
    public void PlayHopTo(SceneObject anchor, float height, float duration, Action onMidway) =>
        Play(HopRoutine(anchor, height, duration, onMidway));

    /// <summary>The avatar is deactivated at the end.</summary>
    public void PlayFall(float delay) => Play(FallRoutine(delay));

    static float EaseOut(float time, float duration) => time < duration ? 1 - MathF.Pow(1 - time / duration, 2) : 1;

    void Play(IEnumerator motion)
    {
        StopAllRoutines();
        StartRoutine(motion);
    }

    IEnumerator AppearRoutine(float delay, float duration)
    {
        var size = Owner.LocalScale;
        for (float time = -delay; time < duration; time += Time.UnscaledDelta)
        {
            Owner.LocalScale = size * EaseOut(MathF.Max(0, time), duration);
            yield return null;
        }

        Owner.LocalScale = size;
    }

    IEnumerator HopRoutine(SceneObject anchor, float height, float duration, Action? onMidway)
    {
        Anchor = null;
        PlayHop();
        var start = Owner.LocalPosition;
        for (float time = 0; time < duration; time += Time.UnscaledDelta)
        {
            Owner.LocalPosition = EvaluateJump(start, PlaceOf(anchor), height, time / duration);
            if (time >= duration / 2)
            {
                onMidway?.Invoke();
                onMidway = null;
            }

            yield return null;
        }

        Anchor = anchor;
        onMidway?.Invoke();
        LandFeedback?.Play();
    }

    IEnumerator FallRoutine(float delay)
    {
        Anchor = null;
        var (start, size, group) = (Owner.LocalPosition, Owner.LocalScale, Owner.GetOrAdd<CanvasGroup>());
        float end = delay + FallTime(start.Y - m_floorHeight, m_gravity, m_maxSpeed);
        for (float time = 0; time < end; time += Time.UnscaledDelta)
        {
            Owner.LocalScale = size * Vector3.Lerp(Vector3.One, m_fallShape, EaseOut(time, m_squashDuration));
            Owner.LocalPosition = start with { Y = start.Y - FallDistance(time - delay, m_gravity, m_maxSpeed) };
            group.Alpha = MathF.Min(1, (end - time) / m_fadeDuration);
            yield return null;
        }

        SplashFeedback?.Play();
        Owner.SetActive(false);
    }
}
