/*
 * Relays the start and the completion of a group's in and out animations, each to an event that
 * can be authored. The private handlers marked Callable are the entry points; nothing in the class
 * calls them itself.
 */
namespace Foundation.Tweening;

/// <summary>Turns the messages of an <see cref="AnimationGroup"/> above into events.</summary>
public sealed class AnimationGroupBroadcastReceiver : Component
{
    [Authored] public AuthoredEvent OnInStart { get; } = new();

    [Authored] public AuthoredEvent OnInCompleted { get; } = new();

    [Authored] public AuthoredEvent OnOutStart { get; } = new();

    [Authored] public AuthoredEvent OnOutCompleted { get; } = new();

    [Callable] void OnAnimationGroupInStart() => OnInStart.Invoke();

    [Callable] void OnAnimationGroupInCompleted() => OnInCompleted.Invoke();

    [Callable] void OnAnimationGroupOutStart() => OnOutStart.Invoke();

    [Callable] void OnAnimationGroupOutCompleted() => OnOutCompleted.Invoke();
}
