/*
 * Relays an action's event to this component's own Response, from OnCreate until OnDestroy, which
 * removes the same handler from the listeners shared by that action name.
 */
namespace Foundation;

/// <summary>What a scene does when an action is executed.</summary>
public sealed class ActionResponse : Component
{
    [Authored] public ActionAsset ActionAsset { get; set; } = null!;

    [Authored] public AuthoredEvent<object> Response { get; } = new();

    public override void OnCreate() => ActionAsset.OnExecuted.Add(OnExecuted);

    public override void OnDestroy() => ActionAsset.OnExecuted.Remove(OnExecuted);

    void OnExecuted(object arg) => Response.Invoke(arg);
}
