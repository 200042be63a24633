namespace Foundation.PlayerLoopCustomization;

/// <summary>Is called when everything else in a frame is done.</summary>
public interface IFrameEndSubscriber
{
    void OnFrameEnd();
}
