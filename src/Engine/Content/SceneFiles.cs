/*
 * Connects scene names to XML files: one method checks that a scene's file exists, the other
 * builds the file's objects and moves them into the scene.
 */
using Engine.Objects;

namespace Engine.Content;

/// <summary>The scenes of content/scenes.</summary>
sealed class SceneFiles : ISceneSource
{
    public const string Folder = "scenes";

    public bool Exists(string sceneName) => ContentFiles.Exists(PathOf(sceneName));

    public void Build(Scene scene)
    {
        var file = ContentFile.Read(PathOf(scene.Name));
        // Without a root there is nothing to build, and the scene gains no objects.
        if (file.Root == null) return;
        foreach (var o in new ContentBuilder(file).BuildScene()) Scenes.Move(o, scene);
    }

    static string PathOf(string sceneName) => $"{Folder}/{sceneName}.xml";
}
