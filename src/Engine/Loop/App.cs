using Engine.Logging;
using Engine.Objects;

namespace Engine.Loop;

/// <summary>The running program: its folders, its focus, and its end.</summary>
public static class App
{
    static readonly ManualResetEventSlim s_quit = new();
    static CancellationTokenSource s_exit = new();

    public static event Action<bool>? FocusChanged;

    /// <summary>The system asks its programs to give memory back.</summary>
    public static event Action? LowMemory;

    /// <summary>The system hands the running program a link of the game's own.</summary>
    public static event Action<string>? LinkOpened;

    /// <summary>The last call before the program ends; whatever must still reach the disk blocks here.</summary>
    public static event Action? Quitting;

    public static string Version { get; set; } = "1.0.0";

    /// <summary>The name by which systems and services know the program, such as "com.maker.game".</summary>
    public static string Identifier { get; set; } = "";

    /// <summary>As players know the game.</summary>
    public static string Name { get; set; } = "";

    /// <summary>The last link that the program was started with or opened, or empty.</summary>
    public static string LaunchLink { get; set; } = "";

    /// <summary>Where everything that belongs to the player is kept.</summary>
    public static string DataFolder { get; set; } = "";

    /// <summary>The content/ folder that came with the program.</summary>
    public static string ContentFolder { get; set; } = "";

    /// <summary>False from the moment the program begins to end.</summary>
    public static bool IsPlaying { get; private set; } = true;

    public static bool HasFocus { get; private set; } = true;

    public static bool IsPaused { get; private set; }

    /// <summary>Something asked the program to end; the window's loop leaves after this frame.</summary>
    public static bool QuitRequested => s_quit.IsSet;

    /// <summary>Cancelled when the program begins to end.</summary>
    public static CancellationToken ExitToken => s_exit.Token;

    /// <summary>Asked when the player closes the window. False keeps it open, since the game has a question first.</summary>
    public static Func<bool>? MayClose { get; set; }

    /// <summary>For any thread.</summary>
    public static void Quit() => s_quit.Set();

    /// <summary>Called by the window. A system that ends asks nobody: see <see cref="Quit"/>.</summary>
    public static void Close()
    {
        bool mayClose = true;
        try { mayClose = MayClose?.Invoke() ?? true; }
        catch (Exception e) { EngineLog.Exception(e); }
        if (mayClose) Quit();
    }

    /// <summary>Holds up another thread until <see cref="Quit"/>.</summary>
    public static void AwaitQuit() => s_quit.Wait();

    /// <summary>Called by the window. Whoever listens only later finds the link as the <see cref="LaunchLink"/>.</summary>
    public static void OpenLink(string link)
    {
        LaunchLink = link;
        Listeners.Notify(LinkOpened, link);
    }

    /// <summary>Called by the window.</summary>
    public static void SetFocus(bool hasFocus)
    {
        if (HasFocus == hasFocus) return;
        HasFocus = hasFocus;
        foreach (var component in FindRunning()) Guard(component, nameof(Component.OnFocus), c => c.OnFocus(hasFocus));
        Listeners.Notify(FocusChanged, hasFocus);
    }

    /// <summary>Called by the window.</summary>
    public static void SetPaused(bool isPaused)
    {
        if (IsPaused == isPaused) return;
        IsPaused = isPaused;
        foreach (var component in FindRunning()) Guard(component, nameof(Component.OnPause), c => c.OnPause(isPaused));
    }

    /// <summary>Called by the window.</summary>
    public static void ReportLowMemory() => Listeners.Notify(LowMemory);

    /// <summary>
    /// Shuts down in order: focus lost first, since a level left open is settled there; then the components' last calls, in which
    /// closing screens may still save; then the listeners that wait for the disk.
    /// </summary>
    public static void Shutdown()
    {
        if (!IsPlaying) return;
        SetFocus(false);
        IsPlaying = false;
        Listeners.Cancel(s_exit);
        foreach (var component in FindRunning()) Guard(component, nameof(Component.OnQuit), c => c.OnQuit());
        try { Scenes.Clear(); }
        finally { Save(); }
    }

    /// <summary>Writes what isn't on the disk yet, and waits for it. A stuck main thread has it done by another one.</summary>
    public static void Save() => Listeners.Notify(Quitting);

    /// <summary>Back to the state of a fresh start, for tests.</summary>
    internal static void Reset()
    {
        (IsPlaying, HasFocus, IsPaused) = (true, true, false);
        s_quit.Reset();
        s_exit = new CancellationTokenSource();
        (FocusChanged, LowMemory, Quitting) = (null, null, null);
        (LinkOpened, LaunchLink, MayClose) = (null, "", null);
    }

    static List<Component> FindRunning()
    {
        var running = Scenes.FindComponents<Component>();
        running.RemoveAll(static component => !component.IsActiveAndEnabled);
        running.Sort(ComponentList.Compare);
        return running;
    }

    static void Guard(Component component, string method, Action<Component> call)
    {
        // An earlier call may have switched it off.
        if (!component.IsActiveAndEnabled) return;
        try { call(component); }
        catch (Exception e) { EngineLog.CallbackFailed(component, method, e); }
    }
}
