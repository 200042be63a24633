using Engine.Objects;

namespace Foundation;

/// <summary>Something that can be asked for by its name, whoever does it: listeners first, then the behaviours in their order.</summary>
public sealed class ActionAsset : DataAsset
{
    [Authored] public AuthoredEvent<object> OnExecuted { get; } = new();

    [Authored] public List<ActionBehaviour> Behaviours { get; set; } = [];

    /// <summary>Executes the action of that name of the <see cref="ActionAssetService"/>.</summary>
    public static void TriggerAction(string actionName, object? arg = null) =>
        ActionAssetService.Instance.GetActionAsset(actionName).Execute(arg);

    [Callable]
    public void Execute() => Execute(null);

    /// <summary>Listeners get the action itself if there is nothing to tell them.</summary>
    public void Execute(object? arg)
    {
        Log.Message($"Executing action ({Name})");
        OnExecuted.Invoke(arg ?? this);
        try
        {
            foreach (var behaviour in Behaviours)
            {
                if (behaviour.Enabled) behaviour.Execute();
            }
        }
        catch (Exception e)
        {
            Log.Exception(new InvalidOperationException($"Exception while executing Action ({Name})", e));
        }
    }
}
