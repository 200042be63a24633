namespace Foundation;

/// <summary>
/// A named action. It calls listeners first, then the behaviours in their order. All actions of one name share the listeners and
/// behaviours of the one registered with the <see cref="ActionAssetService"/>.
/// </summary>
public sealed class ActionAsset : DataAsset
{
    [Authored] readonly AuthoredEvent<object> m_onExecuted = new();
    [Authored] List<ActionBehaviour> m_behaviours = [];

    public AuthoredEvent<object> OnExecuted => GetOriginal(this).m_onExecuted;

    public List<ActionBehaviour> Behaviours
    {
        get => GetOriginal(this).m_behaviours;
        set => GetOriginal(this).m_behaviours = value;
    }

    public static ActionAsset GetOriginal(ActionAsset asset) => ActionAssetService.Instance.GetActionAsset(asset.Name);

    /// <summary>Executes the action of that name of the <see cref="ActionAssetService"/>.</summary>
    public static void TriggerAction(string actionName, object? arg = null)
    {
        var action = ActionAssetService.Instance.GetActionAsset(actionName);
        Log.Message("Triggering action: " + actionName);
        action.Execute(arg);
    }

    [Callable]
    public void Execute() => Execute(null);

    /// <summary>Without an argument, listeners get the action itself.</summary>
    public void Execute(object? arg)
    {
        Log.Message($"Executing action ({Name})");
        try
        {
            OnExecuted.Invoke(arg ?? this);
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
