using Engine.Loop;

namespace Engine.Objects;

/// <summary>The load or unload of a scene. Operations finish in the order in which they were asked for.</summary>
public sealed class SceneOperation : IOperation
{
    internal SceneOperation(Scene scene, SceneLoadMode? mode)
    {
        Scene = scene;
        Mode = mode;
    }

    public Scene Scene { get; }

    public bool IsDone { get; internal set; }

    /// <summary>Null for an unload.</summary>
    internal SceneLoadMode? Mode { get; }
}
