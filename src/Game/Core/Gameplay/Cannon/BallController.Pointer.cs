using System.Numerics;
using Core.Boosters;
using Core.UI;
using Engine.Input;
using Engine.Localization;
using Engine.Loop;
using Engine.UI.Events;

namespace Core.Gameplay;

/// <summary>Follows a finger, or the mouse, from its first touch to the shot.</summary>
public sealed partial class BallController
{
    /// <summary>Seconds between the shots of a finger that stays down while shots are free.</summary>
    [Authored] float m_autoShootCooldown = 0.5f;

    bool m_aiming;
    int m_aimPointerId;
    float m_autoShootTimer;

    /// <summary>Where the ball goes if the finger is lifted now; null if nowhere.</summary>
    public Vector3? AimTarget { get; private set; }

    /// <summary>Cancels the current aim, so that its release fires nothing.</summary>
    public void CancelAim() => (m_aiming, AimTarget) = (false, null);

    void LookForPointer()
    {
        foreach (var touch in PlayerInput.Touches)
        {
            if (touch.Phase != TouchPhase.Began) continue;
            BeginAim(touch.Id, touch.Position);
            return;
        }
    }

    void BeginAim(int pointerId, Vector2 screenPos)
    {
        if (EventSystem.IsPointerOverUi(pointerId)) return;
        m_aiming = true;
        m_aimPointerId = pointerId;
        m_autoShootTimer = 0;
        AimAtScreenPoint(screenPos);
    }

    void FollowPointer()
    {
        foreach (var touch in PlayerInput.Touches)
        {
            if (touch.Id != m_aimPointerId) continue;
            Follow(touch);
            return;
        }

        CancelAim();
    }

    void Follow(in Touch touch)
    {
        switch (touch.Phase)
        {
            case TouchPhase.Ended:
                CancelAim();
                TryShootTap(touch.Position, touch.Id);
                break;
            case TouchPhase.Cancelled:
                CancelAim();
                break;
            default:
                AimAtScreenPoint(touch.Position);
                TickHoldAutoShoot(touch.Position);
                break;
        }
    }

    void TickHoldAutoShoot(Vector2 screenPos)
    {
        if (BoosterManager.Instance == null || !BoosterManager.Instance.EffectActive) return;
        m_autoShootTimer += Time.Delta;
        if (m_autoShootTimer < m_autoShootCooldown) return;
        m_autoShootTimer = 0;
        TryShootTap(screenPos, m_aimPointerId);
    }

    void TryShootTap(Vector2 screenPos, int pointerId)
    {
        if (EventSystem.IsPointerOverUi(pointerId)) return;
        if (IsTapInShootableArea(screenPos) && TryComputeAimTarget(screenPos, out var target))
        {
            LaunchCurrentBall(target);
            if (TutorialController.Instance != null && TutorialController.Instance.isTutorialActive)
                TutorialController.Instance.HideTutorial();
        }
        else if (UIController.Instance != null)
        {
            UIController.Instance.ShowWarningText(Localization.Get("UI", "gameplay.tap_items_on_table"));
        }
    }
}
