using Engine.Objects;

namespace Engine.Content;

/// <summary>Names a template without loading it, for screens and worlds that many players never see.</summary>
public sealed class TemplateReference(string key) : AssetReference<SceneObject>(key)
{
    /// <summary>Begins to load and clone the template below a parent.</summary>
    public AssetHandle<SceneObject> Instantiate(SceneObject? parent = null) => Catalogue.Instantiate(Key, parent);
}
