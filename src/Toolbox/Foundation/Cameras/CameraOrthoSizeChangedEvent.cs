/*
 * Carries the size before and after a change from CameraTransformTracker to receivers, which can
 * set only IsConsumed.
 */
namespace Foundation.Cameras;

/// <summary>The camera's orthographic size has changed.</summary>
public struct CameraOrthoSizeChangedEvent(float oldOrthoSize, float newOrthoSize) : IEvent
{
    public readonly float NewOrthoSize = newOrthoSize;
    public readonly float OldOrthoSize = oldOrthoSize;

    public bool IsConsumed { get; set; }
}
