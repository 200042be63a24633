using Engine.Objects;

namespace Engine.Content;

/// <summary>Registers the loaders of content files with the scene and asset systems.</summary>
public static class ContentModule
{
    /// <summary>Called once by the program's start, when the content folder is known.</summary>
    public static void Connect()
    {
        Scenes.Source = new SceneFiles();
        ProjectSettings.Load();
    }
}
