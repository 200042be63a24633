using System.Numerics;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;

namespace Foundation.Tweening;

/// <summary>A small motion, again and again: the main button breathes, a badge hops. A disabled control keeps still.</summary>
public sealed class IdleMotion : Component
{
    int m_enabledCount;
    TweenHandle m_lifting, m_swelling;
    Vector3 m_restPlace, m_restScale;

    [Authored] public float Scale { get; set; } = 1;

    /// <summary>Units upwards.</summary>
    [Authored] public float Lift { get; set; }

    /// <summary>Seconds of the whole motion.</summary>
    [Authored] public float Duration { get; set; } = 1.6f;

    /// <summary>Seconds of rest before each motion.</summary>
    [Authored] public float Interval { get; set; }

    /// <summary>On the way there; the way back mirrors it.</summary>
    [Authored] public EaseSelector Ease { get; set; } = JTEase.InOutSine;

    /// <summary>In an interface as it is anchored, since the window may change during the motion.</summary>
    Vector3 Place
    {
        get => Rect.Of(Owner) is var rect && rect != null ? new Vector3(rect.AnchoredPosition, 0) : Owner.LocalPosition;
        set
        {
            if (Rect.Of(Owner) is var rect && rect != null) rect.AnchoredPosition = new Vector2(value.X, value.Y);
            else Owner.LocalPosition = value;
        }
    }

    public override void OnEnable() => LoopAsync(++m_enabledCount).Forget();

    /// <summary>A motion that is cut short leaves the object at rest.</summary>
    public override void OnDisable()
    {
        if (!m_swelling.IsValid) return;
        m_lifting.Kill();
        m_swelling.Kill();
        if (Owner == null) return;
        Owner.LocalScale = m_restScale;
        if (Lift != 0) Place = m_restPlace;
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
        float halfway = Duration / 2;
        (m_restPlace, m_restScale) = (Place, Owner.LocalScale);
        if (Lift != 0) m_lifting = Owner.JTLocalMoveBy(new Vector3(0, Lift, 0), halfway, Ease).SetLoops(TweenLoopType.Yoyo, 1);
        return m_swelling = Owner.JTScale(Owner.LocalScale * Scale, halfway, Ease).SetLoops(TweenLoopType.Yoyo, 1);
    }
}
