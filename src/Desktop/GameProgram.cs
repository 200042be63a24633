using Desktop.Start;
using Engine.Assets;
using Engine.Content;
using Engine.Device;
using Engine.Drawing;
using Engine.Input;
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;

namespace Desktop;

/// <summary>
/// The running game: opens what it stands on, starts the first scene, and closes all in order. A missing display, sound
/// card or writable folder is said in one line, and the game does without.
/// </summary>
public sealed class GameProgram : IDisposable
{
    public const string Title = "Topple Beach";

    static readonly (int Width, int Height) s_defaultSize = (540, 960);

    readonly GameWindow? m_window;

    public GameProgram(StartOptions options)
    {
        MainThread.Claim();
        OpenFolders(options);
        OpenDevice();
        var (width, height) = options.Size ?? s_defaultSize;
        PlayerInput.Connect();
        m_window = GameWindow.Open(Title, width, height);
        DrawingModule.Connect();
        ContentModule.Connect();
        Canvases.Connect();
        Scenes.Load(options.Scene ?? "toys", SceneLoadMode.Alone);
    }

    /// <summary>Plays until the player closes the window.</summary>
    public void Run()
    {
        if (m_window == null) throw new StartException("There is no display to play on.");
        m_window.Run();
    }

    public void Dispose()
    {
        App.Shutdown();
        m_window?.Dispose();
    }

    static void OpenFolders(StartOptions options)
    {
        App.ContentFolder = Folders.FindContent();
        if (Folders.FindSamples() is { } samples) ContentFiles.AddFolder(samples);
        App.DataFolder = Path.GetFullPath(options.DataFolder ?? Folders.DefaultData());
        if (Folders.IsWritable(App.DataFolder)) return;
        EngineLog.Warning($"{App.DataFolder} can't be written: nothing will be kept after this run.");
        App.DataFolder = Directory.CreateTempSubdirectory("topple-beach-").FullName;
    }

    static void OpenDevice()
    {
        var shell = new SystemShell();
        Platform.Browser = shell;
        Platform.Share = shell;
        Platform.Network = new SystemNetwork();
        Platform.SecureStore = new FileSecureStore(Path.Combine(App.DataFolder, "secure"));
        Preferences.Open(Path.Combine(App.DataFolder, "preferences.json"));
    }
}
