using Engine.Objects;

namespace Engine.Content;

/// <summary>A layer as the project's settings file defines it.</summary>
[ContentName("Layer")]
sealed class LayerSettings
{
    [Authored] public string Name { get; private set; } = "";

    /// <summary>The layers whose bodies pass through those of this one.</summary>
    [Authored] List<string> m_ignores = [];

    public void ApplyToPhysics()
    {
        foreach (string other in m_ignores) Physics.Physics.SetLayersTouch(Layers.Find(Name), Layers.Find(other), false);
    }
}
