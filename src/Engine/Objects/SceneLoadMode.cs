namespace Engine.Objects;

public enum SceneLoadMode
{
    /// <summary>All other scenes are unloaded first; objects kept across scenes stay.</summary>
    Alone = 0,

    Additive = 1,
}
