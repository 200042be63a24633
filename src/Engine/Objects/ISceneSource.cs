namespace Engine.Objects;

/// <summary>Provides the scenes that can be loaded by name.</summary>
public interface ISceneSource
{
    bool Exists(string sceneName);

    /// <summary>Fills a scene with its objects; they are activated when this returns.</summary>
    void Build(Scene scene);
}
