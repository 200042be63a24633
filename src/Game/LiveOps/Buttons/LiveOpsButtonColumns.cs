using Core.UI;

namespace Core.LiveOps;

/// <summary>Puts every feature's spawner.xml into its column of the menu.</summary>
public sealed class LiveOpsButtonColumns : Component
{
    [Authored] MenuIconSlider m_events = null!;
    [Authored] MenuIconSlider m_offers = null!;
    [Authored] List<SceneObject> m_spawners = [];

    public override void OnStart()
    {
        foreach (var template in m_spawners)
        {
            var column = template.Get<LiveOpsMenuButtonSpawner>()!.Column == LiveOpsButtonKind.Event ? m_events : m_offers;
            template.Clone(column.Content!.Owner);
        }
    }
}
