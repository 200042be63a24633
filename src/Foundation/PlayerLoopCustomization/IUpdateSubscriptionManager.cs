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
