/*
 * Fills a dictionary from the authored list in OnCreate, from which actions are then looked up by
 * name; a lookup before that, or of an unknown name, throws.
 */
namespace Foundation;

/// <summary>Registry of actions by name.</summary>
public sealed class ActionAssetService : Service<ActionAssetService>
{
    readonly Dictionary<string, ActionAsset> m_actionAssetsDict = [];

    [Authored] public List<ActionAsset> ActionAssets { get; set; } = [];

    public override int ExecutionOrder => -10;

    public override void OnCreate()
    {
        base.OnCreate();
        // Of two actions with the same name, the later one wins.
        foreach (var action in ActionAssets) m_actionAssetsDict[action.Name] = action;
    }

    public ActionAsset GetActionAsset(string name) =>
        m_actionAssetsDict.TryGetValue(name, out var action)
            ? action
            : throw new KeyNotFoundException("ActionAsset not found: " + name);
}
