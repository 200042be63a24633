using Core.Gameplay;
using Engine.Content;
using Engine.Loop;
using Foundation.Tests;

namespace Game.Tests;

/// <summary>
/// Base of tests of the levels' data: a content folder with a few plain templates and whatever levels a test writes.
/// </summary>
public abstract class LevelTest : StorageTest
{
    protected LevelTest()
    {
        App.ContentFolder = PathOf("content");
        Write("project.xml",
            """
            <ProjectSettings tags="Ball, Ground"><Layers><Layer name="LevelPlatform"/>
              <Layer name="Obstacle"/></Layers></ProjectSettings>
            """);
        ContentModule.Connect();
    }

    protected EntityDatabase Database { get; private set; } = null!;

    protected SceneObject Spawn { get; private set; } = null!;

    public override void Dispose()
    {
        base.Dispose();
        Scenes.Source = null;
    }

    /// <summary>Writes templates for tables and blockers; all other names become toys.</summary>
    protected void UseTemplates(params string[] names)
    {
        foreach (string name in names)
            Write($"toys/{name}.xml", $"""<Object name="{name}"><{ClassOf(name)}/><BoxCollider/><Rigidbody/></Object>""");
        Write("Database.xml", $"""<EntityDatabase entities="{string.Join(", ", names.Select(static name => "toys/" + name))}"/>""");
        Database = Assets.Load<EntityDatabase>("Database");
        Spawn = new SceneObject("Spawn");
    }

    static string ClassOf(string name) => name.StartsWith("Table") ? "Table" : name == "Blocker" ? "Blocker" : "Obstacle";

    protected void Write(string path, string text)
    {
        string full = Path.Combine(PathOf("content"), path);
        Directory.CreateDirectory(Path.GetDirectoryName(full)!);
        File.WriteAllText(full, text);
    }

    protected void WriteLevels(string collection, int count, string document = "{}")
    {
        for (int i = 1; i <= count; i++) Write($"levels/{collection}/{i:00000}.json", document);
    }
}
