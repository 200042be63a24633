using System.Numerics;

namespace Foundation.Cameras;

/// <summary>The camera has moved in the world.</summary>
public struct CameraPositionChangedEvent(Vector3 oldPosition, Vector3 newPosition) : IEvent
{
    public readonly Vector3 NewPosition = newPosition;
    public readonly Vector3 OldPosition = oldPosition;

    public bool IsConsumed { get; set; }
}
