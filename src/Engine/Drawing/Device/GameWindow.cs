using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Input;
using Engine.Logging;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using SDL;
using Silk.NET.OpenGL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine.Drawing;

/// <summary>
/// The game's one window. It reports input to <see cref="PlayerInput"/>, its size to <see cref="Screen"/> and focus and closing
/// to <see cref="App"/>, presents each finished frame, and paces the frame loop.
/// </summary>
public sealed unsafe partial class GameWindow : IDisposable
{
    /// <summary>After everything has been drawn.</summary>
    public const int PresentOrder = 1000;

    /// <summary>The minimum width and height, in window units.</summary>
    public const int LeastSize = 200;

    const float UsualDpi = 96;

    const uint ErrorIcon = 0x10;

    /// <summary>The window stops waiting for the first scene after this many frames.</summary>
    const int StartFrames = 30;

    /// <summary>Pictures between two looks at whether the graphics card still draws.</summary>
    const int PicturesToCheck = 60;

    readonly SDL_Window* m_window;
    readonly WindowEvents m_events;
    readonly WindowPlace m_place;
    readonly SDL_GLContextState* m_context;

    Action? m_runWhileHeld;
    bool m_isFetching;

    WindowPacer? m_pacer;

    int m_pictures;

    GameWindow(SDL_Window* window, SDL_GLContextState* context)
    {
        m_window = window;
        m_context = context;
        m_place = new WindowPlace(window);
        m_events = new WindowEvents(ReadSize, m_place);
    }

    public static GameWindow? Current { get; private set; }

    /// <summary>Why the last <see cref="Open"/> gave no window.</summary>
    public static string? Problem { get; private set; }

    /// <summary>The driver was reset, by a fault or an update, and the program was asked to end: nothing more can be drawn.</summary>
    public bool IsLost { get; private set; }

    /// <summary>Draws only every so many frames, to save power; 1 draws them all.</summary>
    public static int DrawInterval { get; set; } = 1;

    /// <summary>
    /// Opens the window and the <see cref="GraphicsDevice"/>. Null without a display: the game then runs without being seen.
    /// The size is in window units, which are larger than pixels on some dense displays.
    /// </summary>
    /// <param name="fitsDisplay">Makes it larger where the player has everything shown larger, but never too large.</param>
    /// <param name="ground">Fills it until there is a first picture; without it, black.</param>
    public static GameWindow? Open(string title, int width, int height, bool fitsDisplay = false, Color ground = default)
    {
        VideoDriver.Choose();
        SetHints();
        TwinClicks.Drop();
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) return Fail($"There is no display: {SDL_GetError()}");
        DesktopEnd.Watch();
        var window = CreateWindow(title, width, height);
        if (window == null) return Fail(SDL_GetError());
        var context = CreateContext(window);
        var gl = context != null ? FindFunctions() : null;
        if (gl == null || !IsNewEnough(gl))
        {
            string? problem = gl == null ? SDL_GetError() : $"There is only OpenGL {gl.GetStringS(StringName.Version)}";
            if (context != null) SDL_GL_DestroyContext(context);
            SDL_DestroyWindow(window);
            return Fail(problem);
        }

        Current = new GameWindow(window, context);
        if (fitsDisplay && !VideoDriver.IsUnseen) Current.m_place.Choose(width, height);
        LogOff.Watch(window);
        DesktopEnd.Watch(window);
        SDL_SetWindowMinimumSize(window, Math.Min(LeastSize, width), Math.Min(LeastSize, height));
        if (!VideoDriver.IsUnseen || OperatingSystem.IsLinux()) SDL_ShowWindow(window);
        gl.ClearColor(ground.R, ground.G, ground.B, 1);
        gl.Clear(ClearBufferMask.ColorBufferBit);
        SDL_GL_SwapWindow(window);
        Current.ReadSize();
        GraphicsDevice.Open(gl);
        FrameLoop.Add(FrameStep.Input, -200, Current.m_events.Report);
        FrameLoop.Add(FrameStep.Drawing, PresentOrder, Current.Present);
        return Current;

        static GameWindow? Fail(string? problem)
        {
            Problem = problem;
            return null;
        }
    }

    /// <summary>Runs frames until something asks the program to end.</summary>
    /// <param name="keepsQuality">Leaves <see cref="DrawQuality.Current"/> as it is, however slow drawing may be.</param>
    public void Run(bool keepsQuality = false)
    {
        SDL_GL_SetSwapInterval(1);
        LookForFocus();
        if (!keepsQuality) DrawQuality.Current = DrawQuality.For(GraphicsDevice.Current!);
        RunToFirstScene();
        var pacer = m_pacer = new WindowPacer(TimeProvider.System, static seconds => SDL_DelayNS((ulong)(seconds * 1e9)));
        if (!keepsQuality)
        {
            var watch = new QualityWatch(TimeProvider.System, pacer, static () => GraphicsDevice.Current?.Gl.Finish());
            FrameLoop.Add(FrameStep.Drawing, int.MinValue, watch.BeginPicture);
            FrameLoop.Add(FrameStep.Drawing, PresentOrder - 1, watch.EndPicture);
        }

        m_runWhileHeld = () =>
        {
            pacer.Wait();
            pacer.RunRound(DrawInterval);
        };
        SDL_AddEventWatch(&RunWhileHeld, 0);
        while (!App.QuitRequested)
        {
            pacer.Wait();
            FetchEvents();
            m_place.Follow();
            pacer.RunRound(DrawInterval);
        }

        SDL_RemoveEventWatch(&RunWhileHeld, 0);
    }

    /// <summary>To the front, also if it was minimized.</summary>
    public void Raise()
    {
        if ((SDL_GetWindowFlags(m_window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0) SDL_RestoreWindow(m_window);
        SDL_RaiseWindow(m_window);
    }

    /// <summary>In a message box of the system, which needs no open window. Returns when the player has closed it.</summary>
    public static void ShowProblem(string title, string problem)
    {
        // SDL itself is missing if the program was started from within its archive, which Windows allows.
        if (OperatingSystem.IsWindows()) MessageBox(0, problem, title, ErrorIcon);
        else SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, problem, null);
    }

    /// <summary>In window units, as in <see cref="Open"/>.</summary>
    public void Resize(int width, int height)
    {
        SDL_SetWindowSize(m_window, width, height);
        SDL_SyncWindow(m_window);
        ReadSize();
    }

    /// <summary>From the window to the whole screen, and back.</summary>
    public void SwitchFullScreen()
    {
        bool isFull = (SDL_GetWindowFlags(m_window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        SDL_SetWindowFullscreen(m_window, !isFull);
    }

    /// <summary>Shows a picture under content/ in the task bar and the title bar.</summary>
    public void SetIcon(string path)
    {
        using var codec = PictureFile.Open(path + ".png");
        if (codec == null) return;
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        using var bitmap = SKBitmap.Decode(codec, info);
        var surface = SDL_CreateSurfaceFrom(
            info.Width, info.Height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, bitmap.GetPixels(), bitmap.RowBytes);
        SDL_SetWindowIcon(m_window, surface);
        SDL_DestroySurface(surface);
    }

    /// <summary>Lets the player type, with the place of the text in pixels so a candidate list can stand beside it.</summary>
    public void StartTextInput(Area area)
    {
        var place = new SDL_Rect
        {
            x = (int)(area.X / Screen.Density),
            y = (int)((Screen.Height - area.Y - area.Height) / Screen.Density),
            w = (int)(area.Width / Screen.Density),
            h = (int)(area.Height / Screen.Density),
        };
        SDL_SetTextInputArea(m_window, &place, 0);
        SDL_StartTextInput(m_window);
    }

    public void StopTextInput() => SDL_StopTextInput(m_window);

    public void Dispose()
    {
        FrameLoop.Remove(FrameStep.Input, m_events.Report);
        FrameLoop.Remove(FrameStep.Drawing, Present);
        GraphicsDevice.Close();
        Current = null;
        SDL_GL_DestroyContext(m_context);
        SDL_DestroyWindow(m_window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    static void SetHints()
    {
        // A finger must not arrive a second time as a mouse, nor a pen, which is one, as a finger.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8);

        // A game that was left open must not keep the display on, nor the computer unlocked.
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);

        // Otherwise a closed window ends the program in any case.
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0"u8);
    }

    /// <summary>Null without OpenGL. It is hidden at first.</summary>
    static SDL_Window* CreateWindow(string title, int width, int height)
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, (int)SDL_GLContextFlag.SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);

        // The device draws into its own render targets; the window only receives the finished image.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        return SDL_CreateWindow(
            title, width, height,
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIDDEN
            | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
    }

    /// <summary>One that tells when its driver was reset, if there is such a one.</summary>
    static SDL_GLContextState* CreateContext(SDL_Window* window)
    {
        SDL_GL_SetAttribute(
            SDL_GLAttr.SDL_GL_CONTEXT_RESET_NOTIFICATION, (int)SDL_GLContextResetNotification.SDL_GL_CONTEXT_RESET_LOSE_CONTEXT);
        var context = SDL_GL_CreateContext(window);
        if (context != null) return context;
        SDL_GL_SetAttribute(
            SDL_GLAttr.SDL_GL_CONTEXT_RESET_NOTIFICATION, (int)SDL_GLContextResetNotification.SDL_GL_CONTEXT_RESET_NO_NOTIFICATION);
        return SDL_GL_CreateContext(window);
    }

    /// <summary>Some systems have others for each context.</summary>
    static GL FindFunctions() => GL.GetApi(static name => SDL_GL_GetProcAddress(name));

    /// <summary>Windows gives version 1.1 where the card's maker has installed nothing, whatever was asked for.</summary>
    static bool IsNewEnough(GL gl)
    {
        int major = 0, minor = 0;
        gl.GetInteger(GetPName.MajorVersion, &major);
        gl.GetInteger(GetPName.MinorVersion, &minor);
        return (major, minor).CompareTo((3, 3)) >= 0;
    }

    /// <summary>The window may have opened behind another, and is told only of changes.</summary>
    void LookForFocus()
    {
        FetchEvents();
        App.SetFocus(VideoDriver.IsUnseen || (SDL_GetWindowFlags(m_window) & SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS) != 0);
    }

    /// <summary>
    /// Until the first scene stands there is nothing to see: frames aren't drawn and follow each other at once.
    /// </summary>
    void RunToFirstScene()
    {
        FrameLoop.IsDrawing = false;
        Scenes.Loaded += Show;
        for (long last = Stopwatch.GetTimestamp(); !FrameLoop.IsDrawing && Time.Frame < StartFrames && !App.QuitRequested;)
        {
            FetchEvents();
            long now = Stopwatch.GetTimestamp();
            FrameLoop.RunFrame(Stopwatch.GetElapsedTime(last, now).TotalSeconds);
            last = now;
        }

        Scenes.Loaded -= Show;

        static void Show(Scene scene, SceneLoadMode mode) => FrameLoop.IsDrawing = true;
    }

    /// <summary>
    /// Fetches the system's events. Some systems don't return from there while the player drags or resizes the window; they ask
    /// for new pictures meanwhile, and <see cref="RunWhileHeld"/> runs the frames.
    /// </summary>
    void FetchEvents()
    {
        m_isFetching = true;
        SDL_PumpEvents();
        m_isFetching = false;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool RunWhileHeld(nint userdata, SDL_Event* e)
    {
        bool isHeld = e->Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && e->window.data1 != 0;
        if (isHeld && Current is { m_isFetching: true } window) window.m_runWhileHeld?.Invoke();
        return true;
    }

    void Present()
    {
        if (GraphicsDevice.Current is not { } device) return;

        // The desktop may have ended, and the call would never return.
        if (App.QuitRequested) return;
        long begin = Stopwatch.GetTimestamp();
        int shown = 0;
        do
        {
            device.Window.CopyTo(0);
            SDL_GL_SwapWindow(m_window);
            shown++;
        }
        while (m_pacer?.ShowsAgain(shown, Stopwatch.GetElapsedTime(begin).TotalSeconds) == true);

        if (++m_pictures % PicturesToCheck != 0 || !device.IsLost) return;
        IsLost = true;
        App.Quit();
    }

    void ReadSize()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(m_window, &width, &height);
        Screen.Density = SDL_GetWindowPixelDensity(m_window);
        Screen.Dpi = UsualDpi * SDL_GetWindowDisplayScale(m_window);
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(m_window));
        Screen.RefreshRate = mode != null && mode->refresh_rate > 0 ? mode->refresh_rate : DisplayPace.UsualRate;
        Screen.Resize(width, height);
        SDL_Rect safe;
        if (SDL_GetWindowSafeArea(m_window, &safe))
            Screen.SafeArea = new Area(
                safe.x * Screen.Density, height - (safe.y + safe.h) * Screen.Density,
                safe.w * Screen.Density, safe.h * Screen.Density);
    }

    [LibraryImport("user32", EntryPoint = "MessageBoxW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int MessageBox(nint owner, string text, string title, uint type);
}
