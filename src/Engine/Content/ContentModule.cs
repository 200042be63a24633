using Engine.Objects;

namespace Engine.Content;

/// <summary>Joins the files under content/ to scenes and assets.</summary>
public static class ContentModule
{
    /// <summary>Called once by the program's start, when the content folder is known.</summary>
    public static void Connect()
    {
        Scenes.Source = new SceneFiles();
        ProjectSettings.Load();
    }
}
