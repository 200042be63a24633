using System.Numerics;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Layout;

namespace Foundation.Tweening;

/// <summary>Lets the children rise to their places one after the other when an animation group above plays in.</summary>
public sealed class Cascade : Component
{
    readonly List<(Rect Rect, float Place, TweenHandle Tween)> m_rising = [];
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
            float place = rect.AnchoredPosition.Y;
            rect.AnchoredPosition -= new Vector2(0, Rise);
            m_rising.Add((rect, place, rect.JTAnchoredPosY(place, Duration, Ease).SetDelay(delay)));
            delay += DelayPerChild;
        }
    }

    /// <summary>Puts the children that still rise where they belong.</summary>
    void Settle()
    {
        foreach (var (rect, place, tween) in m_rising)
        {
            if (rect == null || !tween.IsValid) continue;
            tween.Kill();
            rect.AnchoredPosition = rect.AnchoredPosition with { Y = place };
        }

        m_rising.Clear();
    }
}
