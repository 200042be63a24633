namespace Foundation.PlayerLoopCustomization;

/// <summary>Is called before the updates of each frame.</summary>
public interface IBeforeUpdateSubscriber
{
    void OnBeforeUpdate();
}
