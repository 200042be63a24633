/*
 * Follows the cannon's aim target each late frame and keeps a ring over it on the overlay. A
 * target starts or continues the hold; its absence starts the shrinking tween, which deactivates
 * the ring at its end. The world point is kept, so the ring can be placed anew until then.
 */
using System.Numerics;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>Shows where the ball will go while the button is held, and closes in on that point at the release.</summary>
public sealed class AimRing : Component
{
    [Authored] Rect m_ring = null!;
    [Authored] float m_closingSeconds = 0.2f;

    bool m_isHeld;
    Vector3 m_target;
    TweenHandle m_closing;

    public override void OnLateUpdate()
    {
        var cannon = BallController.Instance;
        if (cannon != null && cannon.AimTarget is { } target) Hold(target);
        else if (m_isHeld) Release();

        // The camera may still shake while the ring closes.
        if (m_ring.Owner.ActiveSelf) Place();
    }

    public override void OnDisable()
    {
        m_closing.Kill();
        m_isHeld = false;
        m_ring.Owner.SetActive(false);
    }

    void Hold(Vector3 target)
    {
        m_target = target;
        if (m_isHeld) return;
        // A tween still closing from the last shot would shrink this ring and then hide it.
        m_closing.Kill();
        m_isHeld = true;
        m_ring.Owner.LocalScale = Vector3.One;
        m_ring.Owner.SetActive(true);
    }

    void Place()
    {
        var camera = LevelController.Instance != null ? LevelController.Instance.GameplayCamera : null;
        if (camera == null || !Owner.TryGet(out Rect? overlay)) return;
        // If the conversion fails, the ring stays where it was.
        if (overlay.TryFromScreen(camera.WorldToScreen(m_target).AsVector2(), out var point)) m_ring.AnchoredPosition = point;
    }

    void Release()
    {
        m_isHeld = false;
        m_closing = m_ring.Owner.JTScale(Vector3.Zero, m_closingSeconds, JTEase.InQuad)
            .OnCompleted(m_ring.Owner, static ring => ring.SetActive(false));
    }
}
