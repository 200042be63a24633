/*
 * Gives each of four points of the frame its own CustomLoop, which hooks itself in as soon as the
 * manager is constructed. Subscribe hands the object to the matching loop, which holds it and
 * calls it each frame until Dispose unhooks the loop.
 */
namespace Foundation.PlayerLoopCustomization;

/// <inheritdoc cref="IUpdateSubscriptionManager"/>
public sealed class CorvelUpdateSubscriptionManager : IUpdateSubscriptionManager, IDisposable
{
    /// <summary>
    /// Low (4) runs after Critical to Normal (0 to 3), so these come late in their point, nearer to
    /// the updates.
    /// </summary>
    readonly CustomLoop<IBeforeUpdateSubscriber> m_beforeUpdateSubscribers =
        new(static s => s.OnBeforeUpdate(), PlayerLoopInjectPoint.BeforeUpdate, CustomLoopPriority.Low);

    readonly CustomLoop<IAfterUpdateSubscriber> m_afterUpdateSubscribers =
        new(static s => s.OnAfterUpdate(), PlayerLoopInjectPoint.AfterUpdate, CustomLoopPriority.High);

    readonly CustomLoop<IAfterLateUpdateSubscriber> m_afterLateUpdateSubscribers =
        new(static s => s.OnAfterLateUpdate(), PlayerLoopInjectPoint.AfterLateUpdate, CustomLoopPriority.High);

    readonly CustomLoop<IFrameEndSubscriber> m_frameEndSubscribers =
        new(static s => s.OnFrameEnd(), PlayerLoopInjectPoint.FrameEnd, CustomLoopPriority.High);

    /// <summary>
    /// An object with several of these interfaces needs a cast to pick the overload, and one call
    /// for each.
    /// </summary>
    public void Subscribe(IBeforeUpdateSubscriber subscriber) => m_beforeUpdateSubscribers.Subscribe(subscriber);

    public void Subscribe(IAfterUpdateSubscriber subscriber) => m_afterUpdateSubscribers.Subscribe(subscriber);

    public void Subscribe(IAfterLateUpdateSubscriber subscriber) => m_afterLateUpdateSubscribers.Subscribe(subscriber);

    public void Subscribe(IFrameEndSubscriber subscriber) => m_frameEndSubscribers.Subscribe(subscriber);

    /// <summary>
    /// The lists keep their subscribers, but nothing calls them any more, nor any added later.
    /// </summary>
    public void Dispose()
    {
        m_beforeUpdateSubscribers.Dispose();
        m_afterUpdateSubscribers.Dispose();
        m_afterLateUpdateSubscribers.Dispose();
        m_frameEndSubscribers.Dispose();
    }
}
