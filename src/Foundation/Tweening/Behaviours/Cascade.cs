using System.Numerics;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Layout;

namespace Foundation.Tweening;

/// <summary>Lets the children rise to their places one after the other when an animation group above plays in.</summary>
public sealed class Cascade : Component
{
    readonly List<Riser> m_risers = [];
    bool m_isDue;

    /// <summary>How far below its place each child begins.</summary>
    [Authored] public float Rise { get; set; } = 24;

    /// <summary>Seconds before the first child.</summary>
    [Authored] public float Delay { get; set; }

    /// <summary>Seconds between one child and the next.</summary>
    [Authored] public float DelayPerChild { get; set; } = 0.04f;

    [Authored] public float Duration { get; set; } = 0.3f;

    [Authored] public EaseSelector Ease { get; set; } = JTEase.OutBack;

    public override void OnDisable() => Settle();

    /// <summary>Starts late in the frame, when the screen's code has decided which children it shows.</summary>
    public override void OnLateUpdate()
    {
        if (m_isDue) Begin();
        m_isDue = false;
    }

    [Callable]
    void OnAnimationGroupInStart() => m_isDue = true;

    void Begin()
    {
        Settle();
        if (Rect.Of(Owner) is var own && own != null) Layouts.RebuildNow(own); // so that the children stand where they belong
        float delay = Delay;
        foreach (var child in Owner.Children)
        {
            var rect = Rect.Of(child);
            if (rect == null || !child.ActiveSelf) continue;
            m_risers.Add(new Riser(rect, Rise, Duration, Ease, delay));
            delay += DelayPerChild;
        }
    }

    /// <summary>Puts the children that still rise where they belong.</summary>
    void Settle()
    {
        foreach (var riser in m_risers) riser.Settle();
        m_risers.Clear();
    }

    sealed class Riser
    {
        readonly Rect m_rect;
        readonly TweenHandle m_tween;
        Vector2 m_shift;

        public Riser(Rect rect, float rise, float duration, JTEase ease, float delay)
        {
            m_rect = rect;
            Stand(rise);
            m_tween = TweenUtility.AnimateValue(new Vector4(rise), Vector4.Zero, duration, ease, new ContextParams(this),
                    static (in c, in _, _, left) => ((Riser)c.Context1!).Stand(left.X))
                .BindLifetime(rect).SetDelay(delay);
        }

        public void Settle()
        {
            m_tween.Kill();
            if (m_rect != null) Stand(0);
        }

        void Stand(float below) => m_rect.Shift(ref m_shift, new Vector2(0, -below));
    }
}
