using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Assets;
using Engine.Audio;
using Engine.Content;
using Engine.Drawing;
using Engine.Localization;
using Engine.Logging;
using Engine.Loop;
using Engine.UI;

namespace Game.Tests.Content;

public sealed class ContentFilesTests
{
    [Fact]
    public void Every_file_of_content_is_free_of_mistakes()
    {
        App.ContentFolder = ShippedContent.Folder;
        ContentFiles.AddFolder(Path.Combine(App.ContentFolder, "../tests/Scenes"));

        // An assembly registers its content classes when its code first runs.
        foreach (string name in new[] { "Engine", "Foundation", "Game", "Desktop" })
            RuntimeHelpers.RunModuleConstructor(Assembly.Load(name).ManifestModule.ModuleHandle);

        var log = new MistakeList();
        EngineLog.Handler = log;
        DrawingModule.Connect();
        ContentModule.Connect();
        Canvases.Connect();
        AudioMixer.Connect(openDevice: false);
        Localization.Initialize();
        Assert.True(ContentCheck.ReadEverything() > 0);
        Assert.True(log.Mistakes.Count == 0, "\n" + string.Join("\n", log.Mistakes));
    }

    sealed class MistakeList : ILogHandler
    {
        public List<string> Mistakes { get; } = [];

        public void Write(LogType type, EngineObject? context, string text)
        {
            if (type != LogType.Log) Mistakes.Add(text);
        }

        public void WriteException(Exception exception, EngineObject? context) => Mistakes.Add(exception.ToString());
    }
}
