namespace Foundation.PlayerLoopCustomization;

/// <summary>Calls plain objects once a frame, in the order in which they subscribed, for the rest of the process.</summary>
[DefaultBinding(typeof(CorvelUpdateSubscriptionManager))]
public interface IUpdateSubscriptionManager
{
    void Subscribe(IBeforeUpdateSubscriber subscriber);

    void Subscribe(IAfterUpdateSubscriber subscriber);

    void Subscribe(IAfterLateUpdateSubscriber subscriber);

    void Subscribe(IFrameEndSubscriber subscriber);
}

/// <summary>Is called before the updates of each frame.</summary>
public interface IBeforeUpdateSubscriber
{
    void OnBeforeUpdate();
}

/// <summary>Is called after the updates of each frame.</summary>
public interface IAfterUpdateSubscriber
{
    void OnAfterUpdate();
}

/// <summary>Is called after the late updates and the sound of each frame.</summary>
public interface IAfterLateUpdateSubscriber
{
    void OnAfterLateUpdate();
}

/// <summary>Is called when everything else in a frame is done.</summary>
public interface IFrameEndSubscriber
{
    void OnFrameEnd();
}
