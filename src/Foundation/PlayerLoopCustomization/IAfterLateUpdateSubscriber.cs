namespace Foundation.PlayerLoopCustomization;

/// <summary>Is called after the late updates and the sound of each frame.</summary>
public interface IAfterLateUpdateSubscriber
{
    void OnAfterLateUpdate();
}
