using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// The game-wide settings in content/project.xml: the names of layers and tags, the physics settings, and the packs of the
/// catalogue.
/// </summary>
sealed class ProjectSettings : DataAsset
{
    const string Path = "project";

    [Authored] List<LayerSettings> m_layers = [];
    [Authored] List<string> m_tags = [];
    [Authored] List<AssetPack> m_packs = [];
    [Authored] Vector3 m_gravity = Physics.Gravity;

    /// <summary>In seconds.</summary>
    [Authored] float m_physicsStep = Time.PhysicsStep;

    /// <summary>Nothing works without the layers of a damaged file.</summary>
    public static void Load()
    {
        if (ContentFiles.Exists(Path + ".xml")) Assets.Load<ProjectSettings>(Path);
    }

    public override void OnLoaded()
    {
        // The default layer is the first of all, and always there.
        for (int i = 0; i < m_layers.Count; i++) Layers.Define(i + 1, m_layers[i].Name);
        foreach (var layer in m_layers) layer.ApplyToPhysics();
        foreach (string tag in m_tags) Tags.Define(tag);
        Catalogue.Packs = [.. m_packs, .. ContentFiles.Folders("features").Select(AssetPack.Of)];
        Physics.Gravity = m_gravity;
        Time.PhysicsStep = m_physicsStep;
    }
}

/// <summary>A layer as the project's settings file defines it.</summary>
[ContentName("Layer")]
sealed class LayerSettings
{
    [Authored] public string Name { get; private set; } = "";

    /// <summary>The layers whose bodies pass through those of this one.</summary>
    [Authored] List<string> m_ignores = [];

    public void ApplyToPhysics()
    {
        foreach (string other in m_ignores) Physics.SetLayersTouch(Layers.Find(Name), Layers.Find(other), false);
    }
}
