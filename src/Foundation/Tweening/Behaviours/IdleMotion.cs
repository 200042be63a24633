using System.Numerics;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;

namespace Foundation.Tweening;

/// <summary>A small motion, again and again: the main button breathes, a badge hops. A disabled control keeps still.</summary>
public sealed class IdleMotion : Component
{
    int m_enabledCount;
    TweenHandle m_moving;
    Vector3 m_restScale;
    Vector2 m_shift;

    [Authored] public float Scale { get; set; } = 1;

    /// <summary>Units upwards.</summary>
    [Authored] public float Lift { get; set; }

    /// <summary>Seconds of the whole motion.</summary>
    [Authored] public float Duration { get; set; } = 1.6f;

    /// <summary>Seconds of rest before each motion.</summary>
    [Authored] public float Interval { get; set; }

    /// <summary>On the way there; the way back mirrors it.</summary>
    [Authored] public EaseSelector Ease { get; set; } = JTEase.InOutSine;

    public override void OnEnable() => LoopAsync(++m_enabledCount).Forget();

    /// <summary>A motion that is cut short leaves the object at rest.</summary>
    public override void OnDisable()
    {
        if (!m_moving.IsValid) return;
        m_moving.Kill();
        if (Owner != null) Pose(0);
    }

    async Promise LoopAsync(int enabledCount)
    {
        var control = Get<Control>();
        while (true)
        {
            await Promise.Wait(Interval);
            if (!IsActiveAndEnabled || m_enabledCount != enabledCount) return;
            if (control != null && !control.IsInteractable) await Promise.Yield();
            else await Move();
        }
    }

    TweenHandle Move()
    {
        m_restScale = Owner.LocalScale;
        return m_moving = TweenUtility.AnimateValue(Vector4.Zero, Vector4.One, Duration / 2, Ease, new ContextParams(this),
                static (in c, in _, _, current) => ((IdleMotion)c.Context1!).Pose(current.X))
            .BindLifetime(this).SetLoops(TweenLoopType.Yoyo, 1);
    }

    /// <param name="share">0 at rest, 1 halfway.</param>
    void Pose(float share)
    {
        if (Scale != 1) Owner.LocalScale = m_restScale * float.Lerp(1, Scale, share);
        var rect = Rect.Of(Owner);
        if (rect != null) rect.Shift(ref m_shift, new Vector2(0, Lift * share));
    }
}
