using System.Collections;
using System.Diagnostics;
using AppsFlyerSupport;
using Core;
using Core.Gameplay;
using Core.LiveOps;
using Core.Options;
using Core.Texts;
using Core.UI;
using Desktop.Ads;
using Desktop.Services;
using Desktop.Start;
using Desktop.Store;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using Engine.Audio;
using Engine.Content;
using Engine.Device;
using Engine.Drawing;
using Engine.Input;
using Engine.Languages;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Fonts;
using Foundation;
using Foundation.DeviceMessaging;
using SDL;
using Platform = Engine.Device.Platform;

namespace Desktop;

/// <summary>
/// The running game: initializes the platform and engine, starts the first scene, and shuts everything down in order.
/// </summary>
public sealed class GameProgram : IDisposable
{
    public const string Title = "Topple Beach";

    const string Identifier = "com.talven.topplebeach";

    static readonly (int Width, int Height) s_defaultSize = (540, 960);

    /// <summary>The sky of the title picture.</summary>
    static readonly Color s_sky = Color.Parse("5bb0e8");

    readonly GameWindow? m_window;
    readonly IDisposable m_lock;
    readonly RunningGame m_line;
    readonly bool m_keepsQuality;
    StartException? m_problem;

    public GameProgram(StartOptions options)
    {
        MainThread.Claim();
        NativeHeap.ReturnFreeMemory();
        ManagedHeap.CollectBetweenScenes();
        (App.Identifier, App.Name) = (Identifier, Title);
        App.Version = typeof(GameProgram).Assembly.GetName().Version!.ToString(3);
        App.LaunchLink = options.Link ?? "";
        if (options.Language is { } language) Platform.Facts = Platform.Facts with { Language = language };
        OpenFolders(options);
        m_lock = RunningGame.TakeFolder(App.DataFolder, App.LaunchLink) ?? throw Problem("problem.running", App.DataFolder);
        FrameLoop.Add(FrameStep.FrameEnd, 0, QuitIfOvertaken);
        App.FocusChanged += static hasFocus =>
        {
            if (hasFocus) GlobalSave.LookForNewer();
        };
        m_line = RunningGame.Listen(App.DataFolder);
        if (options.Verbose) LogHandler.AddTarget(new ConsoleLogTarget());
        LogHandler.Initialize();
        OpenDevice();
        Font.ReadAhead();
        PlayerInput.Connect();
        m_window = OpenWindow(options.Size);
        (DrawQuality.Current, m_keepsQuality) = (options.Quality ?? DrawQuality.Full, options.Quality != null);
        DrawingModule.Connect();
        ContentModule.Connect();
        Canvases.Connect();
        if (m_window != null)
        {
            ContentFiles.OnDamaged = TellOfDamage;
            Clipboard.Current = new SdlClipboard();
        }

        if (GraphicsDevice.Current is { } device) Platform.Facts = Platform.Facts with { GraphicsDevice = device.Name };
        AudioMixer.Connect(openDevice: !options.Mute && m_window != null);
        OpenTexts();
        AdminMode.IsAutoEnabled = MessagingClientService.IsAllowed = options.Admin;
        if (options.Server is { } server) BackendConfig.UseServer(server);
        StandInSignIn.OfferFor(options.Server);
        EventsModule.Connect();
        GameModule.Connect();
        // Only the title picture can do without them.
        if (options.Scene != null || options.Level != null) GameModule.StartServices();
        else Routines.Start(StartServices());
        if (options.Level is { } level) LevelOpener.Open(level);
        else OpenScene(options.Scene ?? Splash.SceneName);

        // Ahead of the services, so that the first picture's time is taken before they are read.
        if (options.Frames is { } frames) FrameLoop.Add(FrameStep.FrameEnd, -1, EndAfter(frames, options.Level != null));
    }

    /// <summary>Whatever stops it, the player is told in words.</summary>
    public static GameProgram Start(StartOptions options)
    {
        try { return new GameProgram(options); }
        catch (Exception e) when (e is not StartException) { throw Explain(e); }
    }

    /// <summary>Plays until the player closes the window.</summary>
    public void Run()
    {
        if (m_window == null) throw Problem("problem.no_window", GameWindow.Problem!);

        bool isHeld = false;
        FrameLoop.Add(FrameStep.BeforeUpdate, 0, SwitchFullScreen);
        m_window.Run(m_keepsQuality);
        if (m_window.IsLost)
        {
            m_problem = Problem("problem.graphics_card");

            // The player hasn't left the level, and keeps the life.
            if (AttemptService.HasInstance) AttemptService.Instance.End(EndCause.Dropped);
        }

        if (m_problem != null) throw m_problem;

        void SwitchFullScreen()
        {
            // A key that is held repeats itself.
            if (PlayerInput.WasPressed(Key.F11) && !isHeld) m_window.SwitchFullScreen();
            isHeld = PlayerInput.IsDown(Key.F11);
        }
    }

    public void Dispose()
    {
        m_line.Dispose();
        App.Shutdown();
        m_window?.Dispose();
        m_lock.Dispose();
        AudioMixer.Close();
    }

    static StartException Explain(Exception problem)
    {
        Console.Error.WriteLine(problem);
        return Problem(problem is IOException or UnauthorizedAccessException ? "problem.files" : "problem.start", problem.Message);
    }

    /// <param name="details">For whoever helps the player.</param>
    static StartException Problem(string key, string details = "")
    {
        if (!Localization.IsInitialized) OpenTexts();
        return new StartException($"{Loc.Get(key)}\n\n{details}".TrimEnd());
    }

    /// <summary>
    /// The title picture needs no services, and comes half a second sooner without them. It moves on between their two halves.
    /// </summary>
    IEnumerator StartServices()
    {
        foreach (var step in new Action[] { GameModule.ReadServices, GameModule.StartServices })
        {
            yield return Wait.ForFrameEnd;
            try { step(); }
            catch (Exception e)
            {
                m_problem = Explain(e);
                App.Quit();
                yield break;
            }
        }
    }

    /// <summary>The game goes on as well as it can, and says so only once.</summary>
    static void TellOfDamage(string file)
    {
        ContentFiles.OnDamaged = null;
        GameWindow.ShowProblem(Title, Problem("problem.damaged_file", $"content/{file}").Message);
    }

    void QuitIfOvertaken()
    {
        // Nobody wants a message to come up while they do something else.
        if (!GlobalSave.IsOvertaken || !App.HasFocus) return;
        m_problem = Problem("problem.overtaken");
        App.Quit();
    }

    /// <summary>For measurements: prints the time to the first frame and to a playable level, and ends the program.</summary>
    static Action EndAfter(int frames, bool isLevel)
    {
        int shown = 0;
        bool wasPlayable = false;
        return () =>
        {
            if (isLevel && !LevelOpener.IsOpen) return;
            if (++shown == 1) LogTime("first picture");
            if (!wasPlayable && LevelOpener.IsPlayable) LogTime("playable");
            wasPlayable |= LevelOpener.IsPlayable;
            if (shown >= frames) App.Quit();
        };

        static void LogTime(string moment) =>
            Console.WriteLine($"{moment}: {(DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds:0} ms");
    }

    static void OpenScene(string name)
    {
        if (Scenes.Load(name, SceneLoadMode.Alone) == null) throw new StartException($"There is no scene {name}.");
    }

    static void OpenFolders(StartOptions options)
    {
        App.ContentFolder = Folders.FindContent();
        if (Folders.FindSamples() is { } samples) ContentFiles.AddFolder(samples);

        // Choosing a level sets the player's level, which must not happen to the real player.
        string home = options.Level != null ? Path.Combine(Folders.DefaultData(), "playtest") : Folders.DefaultData();
        App.DataFolder = Path.GetFullPath(options.DataFolder ?? home);
        Folders.Prepare(App.DataFolder);
    }

    static void OpenDevice()
    {
        var shell = new SystemShell();
        Platform.Browser = shell;
        Platform.Share = shell;
        Platform.Network = new SystemNetwork();
        IAPService.Store = new StandInStore(App.DataFolder);
        AdSdks.Mediation = new HouseAdNetwork();
        AppsFlyerManager.Sdk = new StandInAttribution();
        NativePlugins.Analytics = new AnalyticsIdFile();
        Platform.SecureStore = new FileSecureStore(Path.Combine(App.DataFolder, FileSecureStore.FolderName));
        Preferences.Open(Path.Combine(App.DataFolder, "preferences.json"));
        Platform.Facts = Platform.Facts with { Id = InstallId() };
    }

    /// <summary>A random id created at the first start: it tells installs apart and reveals nothing about the machine.</summary>
    static string InstallId()
    {
        const string Key = "install_id";
        if (!Preferences.Has(Key)) Preferences.SetText(Key, Guid.NewGuid().ToString("N"));
        return Preferences.GetText(Key);
    }

    static GameWindow? OpenWindow((int Width, int Height)? size)
    {
        SDL3.SDL_SetAppMetadata(Title, App.Version, Identifier);

        // Linux desktops show this as the game's name where no desktop file gives one. Such a file names it as its StartupWMClass.
        SDL3.SDL_SetHint(SDL3.SDL_HINT_APP_ID, Title);
        var (width, height) = size ?? s_defaultSize;
        var window = GameWindow.Open(Title, width, height, fitsDisplay: size == null, ground: s_sky);
        window?.SetIcon("art/window");
        return window;
    }

    static void OpenTexts()
    {
        Localization.StartupSelectors.Add(new TestLanguageLocaleSelector());
        Localization.StartupSelectors.Add(new PreferredLocaleSelector());
        Localization.StartupSelectors.Add(new SystemLocaleSelector());
        Localization.Initialize();
    }
}
