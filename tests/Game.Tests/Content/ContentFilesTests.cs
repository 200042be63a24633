using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Audio;
using Engine.Content;
using Engine.Drawing;
using Engine.Languages;
using Engine.Loop;
using Engine.UI;
using Foundation.Tests;

namespace Game.Tests.Content;

public sealed class ContentFilesTests : StorageTest
{
    [Fact]
    public void Every_file_of_content_is_free_of_mistakes()
    {
        App.ContentFolder = ShippedContent.Folder;
        ContentFiles.AddFolder(Path.Combine(App.ContentFolder, "../tests/Scenes"));

        // An assembly registers its content classes when its code first runs.
        foreach (string name in new[] { "Engine", "Foundation", "Online", "World", "Game", "Events", "Desktop" })
            RuntimeHelpers.RunModuleConstructor(Assembly.Load(name).ManifestModule.ModuleHandle);

        DrawingModule.Connect();
        ContentModule.Connect();
        Canvases.Connect();
        AudioMixer.Connect(openDevice: false);
        Localization.Initialize();
        Assert.True(ContentCheck.ReadEverything() > 0);
        string[] mistakes = TakeProblems();
        Assert.True(mistakes.Length == 0, "\n" + string.Join("\n", mistakes));
    }

    /// <summary>Where capitals don't count, as on Windows and macOS, a checkout keeps only one of two such files.</summary>
    [Fact]
    public void No_two_names_differ_only_in_their_capitals()
    {
        string home = Path.GetFullPath(Path.Combine(ShippedContent.Folder, ".."));
        var names = new[] { "content", "src", "tests" }
            .SelectMany(folder => Directory.EnumerateFileSystemEntries(Path.Combine(home, folder), "*", SearchOption.AllDirectories));
        var twins = names.GroupBy(static name => name, StringComparer.OrdinalIgnoreCase).Where(static same => same.Count() > 1);
        Assert.Empty(twins.Select(static same => string.Join(", ", same)));
    }
}
