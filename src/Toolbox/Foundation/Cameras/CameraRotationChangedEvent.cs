using System.Numerics;

namespace Foundation.Cameras;

/// <summary>The camera has rotated; angles in degrees.</summary>
public struct CameraRotationChangedEvent(Vector3 oldRotation, Vector3 newRotation) : IEvent
{
    public readonly Vector3 NewRotation = newRotation;
    public readonly Vector3 OldRotation = oldRotation;

    public bool IsConsumed { get; set; }
}
