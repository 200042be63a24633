namespace Foundation.PlayerLoopCustomization;

/// <summary>Is called after the updates of each frame.</summary>
public interface IAfterUpdateSubscriber
{
    void OnAfterUpdate();
}
