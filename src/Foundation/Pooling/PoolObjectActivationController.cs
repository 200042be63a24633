using Engine.Objects;

namespace Foundation;

/// <summary>Shows and hides a pooled instance by a few of its components, where switching the whole object costs more.</summary>
public sealed class PoolObjectActivationController : Component
{
    [Authored] public List<Component> Behaviours { get; set; } = [];

    /// <summary>On in the authored order, off in the reverse one.</summary>
    public void SetActive(bool active)
    {
        for (int i = 0; i < Behaviours.Count; i++) Behaviours[active ? i : ^(i + 1)].Enabled = active;
    }

    public bool GetActive() => Behaviours.Count > 0 && Behaviours[0].Enabled;
}
