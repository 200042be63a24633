using Engine.Content;
using Engine.Loop;
using Engine.Objects;

namespace Engine.Tests.Content;

/// <summary>Base of tests that write content files of their own.</summary>
public abstract class ContentTest : EngineTest
{
    readonly string m_folder = Directory.CreateTempSubdirectory("content-").FullName;

    protected ContentTest() => App.ContentFolder = m_folder;

    public override void Dispose()
    {
        Scenes.Source = null;
        base.Dispose();
        Directory.Delete(m_folder, true);
    }

    protected void Write(string path, string text)
    {
        string full = Path.Combine(m_folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(full)!);
        File.WriteAllText(full, text);
    }

    /// <summary>Writes a scene and opens it.</summary>
    protected Scene Open(string inside)
    {
        ContentModule.Connect();
        Write("scenes/Test.xml", $"<Scene>{inside}</Scene>");
        Scenes.Load("Test", SceneLoadMode.Alone);
        RunFrames(1);
        return Scenes.Active;
    }

    protected static T The<T>() where T : class =>
        Scenes.FindComponent<T>(includeInactive: true) ?? throw new InvalidOperationException($"There is no {typeof(T).Name}.");
}
