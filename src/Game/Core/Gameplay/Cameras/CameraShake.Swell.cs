using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Foundation.Cameras;

namespace Core.Gameplay;

/// <summary>At an explosion the field of view widens for a moment. It is at rest whenever other code looks at it.</summary>
public sealed partial class CameraShake
{
    [Authored] Curve m_swellCurve = Curve.Smooth((0, 0), (0.25f, 1), (1, 0));
    [Authored] float m_swellDuration = 0.28f;

    /// <summary>The share by which the field of view widens.</summary>
    [Authored] float m_tinySwell = 0.01f, m_mediumSwell = 0.03f, m_epicSwell = 0.06f;

    Camera? m_camera;
    float m_swell, m_swellElapsed;
    float m_restFieldOfView, m_shownFieldOfView;

    public override void OnUpdate() => RestFieldOfView();

    /// <summary>A smaller one doesn't cut a larger one short.</summary>
    void Swell(PunchSizeMode mode)
    {
        float amount = mode switch
        {
            PunchSizeMode.Tiny => m_tinySwell,
            PunchSizeMode.Medium => m_mediumSwell,
            PunchSizeMode.Epic => m_epicSwell,
            _ => 0,
        };
        if (amount > 0 && amount >= m_swell) (m_swell, m_swellElapsed) = (amount, 0);
    }

    void ShowSwell()
    {
        if (m_swell == 0) return;
        if (m_camera == null) m_camera = Get<Camera>();
        m_swellElapsed += Time.UnscaledDelta;
        if (m_camera == null || m_swellElapsed >= m_swellDuration)
        {
            m_swell = 0;
            return;
        }

        m_restFieldOfView = m_camera.FieldOfView;
        m_shownFieldOfView = m_restFieldOfView * (1 + m_swell * m_swellCurve.Evaluate(m_swellElapsed / m_swellDuration));
        m_camera.FieldOfView = m_shownFieldOfView;
    }

    /// <summary>A resize since the last frame may have set another one, which stays.</summary>
    void RestFieldOfView()
    {
        if (m_shownFieldOfView == 0) return;
        if (m_camera != null && m_camera.FieldOfView == m_shownFieldOfView) m_camera.FieldOfView = m_restFieldOfView;
        m_shownFieldOfView = 0;
    }

    void EndSwell()
    {
        RestFieldOfView();
        m_swell = 0;
    }
}
