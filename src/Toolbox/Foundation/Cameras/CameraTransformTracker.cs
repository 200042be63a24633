/*
 * Takes the camera's size, position, angles and the screen size as references in OnCreate, and
 * compares the present values with them in each late update. Up to four separate events go to the
 * EventManager, one per value that differs, each with the old and the new value. A reference moves
 * only when its event is sent.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Input;
using Engine.Maths;

namespace Foundation.Cameras;

/// <summary>Sends events, late in the frame, when its camera's view has changed.</summary>
public sealed class CameraTransformTracker : Component
{
    /// <summary>Smaller moves and turns add up until they count.</summary>
    const float ValueChangeThresholdSqr = 0.000001f;

    Camera m_camera = null!;
    EventManager m_eventManager = null!;
    float m_lastOrthoSize;
    Vector3 m_lastPosition;
    Vector3 m_lastEulerAngles;
    Vector2 m_lastScreenSize;

    public override void OnCreate()
    {
        m_camera = Owner.Get<Camera>()!;
        m_eventManager = DI.Resolve<EventManager>();
        m_lastOrthoSize = m_camera.OrthographicSize;
        (m_lastPosition, m_lastEulerAngles, m_lastScreenSize) = (Owner.Position, Owner.EulerAngles, Screen.Size);
    }

    public override void OnLateUpdate()
    {
        // Exchange runs while the event is built, so the new reference is stored before a receiver
        // can run.
        float size = m_camera.OrthographicSize;
        if (!Mathx.Approximately(size, m_lastOrthoSize))
            Send(new CameraOrthoSizeChangedEvent(Exchange(ref m_lastOrthoSize, size), size));
        var position = Owner.Position;
        if (HasChanged(position, m_lastPosition))
            Send(new CameraPositionChangedEvent(Exchange(ref m_lastPosition, position), position));
        var angles = Owner.EulerAngles;
        if (HasChanged(angles, m_lastEulerAngles))
            Send(new CameraRotationChangedEvent(Exchange(ref m_lastEulerAngles, angles), angles));
        var screen = Screen.Size;
        if (screen != m_lastScreenSize) Send(new CameraScreenSizeChangedEvent(Exchange(ref m_lastScreenSize, screen), screen));
    }

    void Send<T>(T change) where T : struct, IEvent => m_eventManager.SendEvent(change);

    /// <summary>
    /// Compares squares: 0.000001 stands for a distance of 0.001. A step of 0.0006 sends nothing,
    /// but a second one the same way is 0.0012 from the reference and does.
    /// </summary>
    static bool HasChanged(Vector3 now, Vector3 before) => Vector3.DistanceSquared(now, before) > ValueChangeThresholdSqr;

    /// <summary>Sets the new value and gives back the old one.</summary>
    static T Exchange<T>(ref T field, T value)
    {
        var old = field;
        field = value;
        return old;
    }
}
