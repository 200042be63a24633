using System.Numerics;

namespace Foundation.Cameras;

/// <summary>The window was resized; sizes in pixels.</summary>
public struct CameraScreenSizeChangedEvent(Vector2 oldScreenSize, Vector2 newScreenSize) : IEvent
{
    public readonly Vector2 NewScreenSize = newScreenSize;
    public readonly Vector2 OldScreenSize = oldScreenSize;

    public bool IsConsumed { get; set; }
}
