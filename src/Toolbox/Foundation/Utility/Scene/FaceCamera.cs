using Engine.Drawing;
using Engine.Maths;

namespace Foundation;

/// <summary>Turns its object to the main camera in every frame.</summary>
public sealed class FaceCamera : Component
{
    /// <summary>Look the same way as the camera, as flat pictures do, instead of towards it.</summary>
    [Authored] bool m_reverse = true;

    public override void OnLateUpdate()
    {
        var camera = Camera.Main;
        if (camera == null) return;
        var forward = camera.Owner.Forward;
        Owner.Rotation = Angles.LookRotation(m_reverse ? forward : -forward, Owner.Up);
    }
}
