using System.Diagnostics;
using System.Numerics;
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
public sealed unsafe class GameWindow : IDisposable
{
    /// <summary>After everything has been drawn.</summary>
    public const int PresentOrder = 1000;

    /// <summary>The minimum width and height, in window units.</summary>
    public const int LeastSize = 200;

    const float UsualDpi = 96;

    /// <summary>Height for the desktop's own bars, in window units, on Wayland: that doesn't tell where they are.</summary>
    const int UsualBars = 48;

    /// <summary>The window stops waiting for the first scene after this many frames.</summary>
    const int StartFrames = 30;

    /// <summary>Pictures between two looks at whether the graphics card still draws.</summary>
    const int PicturesToCheck = 60;

    /// <summary>The longest wait for a graphics card that is being reset, and then for a new context.</summary>
    const int SecondsToReset = 3;

    const int DelayOfTries = 100;

    /// <summary>A card that is reset more often won't draw in this window any more.</summary>
    const int LeastSecondsBetweenResets = 60;

    /// <summary>The system decides on the size meanwhile.</summary>
    const SDL_WindowFlags NotSizable =
        SDL_WindowFlags.SDL_WINDOW_FULLSCREEN | SDL_WindowFlags.SDL_WINDOW_MAXIMIZED | SDL_WindowFlags.SDL_WINDOW_MINIMIZED;

    readonly SDL_Window* m_window;
    readonly WindowEvents m_events;

    SDL_GLContextState* m_context;
    Stopwatch? m_sinceReset;
    Action? m_runWhileHeld;
    bool m_isFetching;

    /// <summary>The size of our own choice that the window got last. None was chosen where another was asked for.</summary>
    (int Width, int Height) m_chosenSize;

    /// <summary>The one that it would have got on a display with room enough.</summary>
    Vector2 m_wantedSize;

    /// <summary>The <see cref="Scale"/> that the window's size was made for.</summary>
    float m_scale = 1;

    WindowPacer? m_pacer;

    /// <summary>For how many refreshes each picture is to be shown, and for how many the system shows one by itself.</summary>
    int m_refreshes = 1, m_swapInterval = 1;

    int m_pictures;

    GameWindow(SDL_Window* window, SDL_GLContextState* context)
    {
        m_window = window;
        m_context = context;
        m_events = new WindowEvents(ReadSize);
    }

    public static GameWindow? Current { get; private set; }

    /// <summary>Why the last <see cref="Open"/> gave no window, and what helps.</summary>
    public static string? Problem { get; private set; }

    /// <summary>The graphics card doesn't recover, and the program was asked to end. A new start may help.</summary>
    public bool IsLost { get; private set; }

    /// <summary>Draws only every so many frames, to save power; 1 draws them all.</summary>
    public static int DrawInterval { get; set; } = 1;

    /// <summary>How much larger than usual the player has things shown, where the system leaves that to the window.</summary>
    static float Scale => Screen.Dpi / (UsualDpi * Screen.Density);

    /// <summary>
    /// Opens the window and the <see cref="GraphicsDevice"/>. Null without a display: the game then runs without being seen.
    /// The size is in window units, which are larger than pixels on some dense displays.
    /// </summary>
    /// <param name="fitsDisplay">Makes it larger where the player has everything shown larger, but never too large.</param>
    /// <param name="ground">Fills it until there is a first picture; without it, black.</param>
    public static GameWindow? Open(string title, int width, int height, bool fitsDisplay = false, Color ground = default)
    {
        VideoDriver.Choose();

        // A finger must not arrive a second time as a mouse, nor a pen, which is one, as a finger.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8);

        // A game that was left open must not keep the display on, nor the computer unlocked.
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);

        // Otherwise a closed window ends the program in any case.
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0"u8);
        TwinClicks.Drop();
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) return Fail($"There is no display to play on: {SDL_GetError()}.");

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, (int)SDL_GLContextFlag.SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);

        // The device draws into its own render targets; the window only receives the finished image.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        var window = SDL_CreateWindow(
            title, width, height,
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIDDEN
            | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        if (window == null) return Fail(WithoutOpenGL(SDL_GetError()));
        var context = CreateContext(window);
        var gl = context != null ? FindFunctions() : null;
        if (gl == null || !IsNewEnough(gl))
        {
            string problem = WithoutOpenGL(gl == null ? SDL_GetError() : $"there is only {gl.GetStringS(StringName.Version)}");
            if (context != null) SDL_GL_DestroyContext(context);
            SDL_DestroyWindow(window);
            return Fail(problem);
        }

        Current = new GameWindow(window, context);
        if (fitsDisplay && !VideoDriver.IsUnseen) Current.FitDisplay(width, height);
        LogOff.Watch(window);
        DesktopEnd.Watch(window);
        SDL_SetWindowMinimumSize(window, Math.Min(LeastSize, width), Math.Min(LeastSize, height));
        if (!VideoDriver.IsUnseen || OperatingSystem.IsLinux()) SDL_ShowWindow(window);
        gl.ClearColor(ground.R, ground.G, ground.B, 1);
        gl.Clear(ClearBufferMask.ColorBufferBit);
        SDL_GL_SwapWindow(window);
        Current.ReadSize();
        Current.m_scale = Scale;
        GraphicsDevice.Open(gl);
        FrameLoop.Add(FrameStep.Input, -200, Current.m_events.Report);
        FrameLoop.Add(FrameStep.Drawing, PresentOrder, Current.Present);
        return Current;

        static GameWindow? Fail(string problem)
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
        if (!keepsQuality) DrawQuality.Current = QualityGovernor.BestQualityOf(GraphicsDevice.Current!);
        RunToFirstScene();
        ShrinkToDisplay();
        var pacer = m_pacer = new WindowPacer(TimeProvider.System, static seconds => SDL_DelayNS((ulong)(seconds * 1e9)));
        if (!keepsQuality)
            new QualityWatch(
                new QualityGovernor(DrawQuality.Current), TimeProvider.System, pacer, static () => GraphicsDevice.Current?.Gl.Finish())
                .Begin();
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
            FollowScale();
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
    public static void ShowProblem(string title, string problem) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, problem, null);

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

    /// <summary>
    /// Simple window managers leave the window as it is when the display becomes smaller. On Wayland it couldn't place itself.
    /// </summary>
    internal void KeepOnDisplay()
    {
        if (!VideoDriver.IsWayland && (SDL_GetWindowFlags(m_window) & NotSizable) == 0) Rescale(m_scale, 1);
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

    static string WithoutOpenGL(string? reason) =>
        $"""
        The game needs OpenGL 3.3, which this computer doesn't offer:
        {reason}.

        The newest driver of the graphics card usually brings it.
        In a virtual machine, switch on 3D graphics.
        Over a remote desktop, start the game at the computer itself.
        """;

    void FitDisplay(int width, int height)
    {
        var display = VideoDriver.IsWayland ? FindTallestDisplay() : SDL_GetDisplayForWindow(m_window);
        float scale = SDL_GetDisplayContentScale(display);
        m_wantedSize = new Vector2(width, height) * scale;
        PlaceOnDisplay(display, scale, (frame, room) => frame.Place(width, height, scale, room));
    }

    /// <summary>
    /// Wayland opens the window on a display of its own choice, and tells only then which one. Until then the window has the size for
    /// the tallest: if it grew where it stands, it could end below the edge. A tiling desktop has given it another size, to fill.
    /// </summary>
    void ShrinkToDisplay()
    {
        int width, height;
        SDL_GetWindowSize(m_window, &width, &height);
        if (VideoDriver.IsWayland && (width, height) == m_chosenSize) Rescale(Scale, 1);
    }

    static SDL_DisplayID FindTallestDisplay()
    {
        using var displays = SDL_GetDisplays();
        return displays == null ? default : Enumerable.Range(0, displays.Count).Select(i => displays[i]).MaxBy(HeightOf);

        static int HeightOf(SDL_DisplayID display)
        {
            SDL_Rect bounds;
            return SDL_GetDisplayBounds(display, &bounds) ? bounds.h : 0;
        }
    }

    /// <summary>
    /// After a move to a display of another scale, or a change of that, the window looks as large as before. While the player drags
    /// it, it is left alone.
    /// </summary>
    void FollowScale()
    {
        // It is 0 while no display is switched on.
        float scale = Scale, change = scale / m_scale;
        if (scale == 0 || MathF.Abs(change - 1) < 0.01f || (SDL_GetWindowFlags(m_window) & NotSizable) != 0) return;
        m_scale = scale;
        Rescale(scale, change);
    }

    /// <summary>Not a part of <see cref="FollowScale"/>, which would then allocate what the lambda captures in each frame.</summary>
    void Rescale(float scale, float change)
    {
        int x, y, width, height;
        SDL_GetWindowPosition(m_window, &x, &y);
        SDL_GetWindowSize(m_window, &width, &height);
        var size = new Vector2(width, height);

        // On a display with more room, it grows back. What the player has chosen since then holds.
        if ((width, height) != m_chosenSize) m_wantedSize = size;
        var content = new Area(new Vector2(x, y) + (size - m_wantedSize) / 2, m_wantedSize);
        m_wantedSize *= change;
        PlaceOnDisplay(SDL_GetDisplayForWindow(m_window), scale, (frame, room) => frame.Rescale(content, change, room));
    }

    void PlaceOnDisplay(SDL_DisplayID display, float scale, Func<WindowFrame, Area, Area> choose)
    {
        SDL_Rect room;
        if (!SDL_GetDisplayUsableBounds(display, &room)) return;
        if (VideoDriver.IsWayland) room.h -= UsualBars;
        int top, left, bottom, right;
        bool isKnown = SDL_GetWindowBordersSize(m_window, &top, &left, &bottom, &right) && top > 0;
        var frame = isKnown ? new WindowFrame(left, top, right, bottom) : WindowFrame.Usual(scale);
        var place = choose(frame, new Area(room.x, room.y, room.w, room.h));
        m_chosenSize = ((int)place.Width, (int)place.Height);
        SDL_SetWindowSize(m_window, m_chosenSize.Width, m_chosenSize.Height);
        SDL_SetWindowPosition(m_window, (int)place.X, (int)place.Y);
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
        if (m_pacer != null && m_pacer.Pace.Refreshes != m_refreshes) ShowFor(m_pacer.Pace.Refreshes);

        // Where the system can't keep a picture, it gets the same one again.
        for (int shown = 0; shown < m_refreshes; shown += m_swapInterval)
        {
            device.Window.CopyTo(0);
            SDL_GL_SwapWindow(m_window);
        }

        if (++m_pictures % PicturesToCheck == 0 && device.IsLost) Recover(device);
    }

    /// <summary>The game goes on where it was. Only a card that fails again and again ends it.</summary>
    void Recover(GraphicsDevice device)
    {
        EngineLog.Warning("The graphics card was reset.");
        bool isFirst = m_sinceReset is not { Elapsed.TotalSeconds: < LeastSecondsBetweenResets };
        m_sinceReset = Stopwatch.StartNew();

        // Some drivers say so until the card is ready again, others for ever.
        while (device.IsLost && m_sinceReset.Elapsed.TotalSeconds < SecondsToReset) SDL_Delay(DelayOfTries);
        if (isFirst && TryRenewDevice()) return;
        IsLost = true;
        App.Quit();
    }

    /// <summary>Makes a new device. What is drawn from now on is uploaded to it again.</summary>
    /// <returns>False if there is none any more.</returns>
    internal bool TryRenewDevice()
    {
        // Without a context, some drivers crash when anything is deleted.
        GraphicsDevice.Close();
        var begin = Stopwatch.StartNew();
        GL? gl;
        while ((gl = RenewContext()) == null)
        {
            if (begin.Elapsed.TotalSeconds > SecondsToReset) return false;
            SDL_Delay(DelayOfTries);
        }

        GraphicsDevice.Open(gl);
        ShowFor(m_refreshes);
        return true;
    }

    /// <summary>Null while the driver is being replaced: there is no OpenGL then, or only an old one.</summary>
    GL? RenewContext()
    {
        SDL_GL_DestroyContext(m_context);
        m_context = CreateContext(m_window);
        var gl = m_context != null ? FindFunctions() : null;
        return gl != null && IsNewEnough(gl) ? gl : null;
    }

    void ShowFor(int refreshes)
    {
        m_refreshes = refreshes;

        // A system that doesn't wait for the display at all gets each picture once.
        m_swapInterval = TryHold(refreshes) || !TryHold(1) ? refreshes : 1;

        static bool TryHold(int refreshes)
        {
            int taken;
            SDL_GL_SetSwapInterval(refreshes);
            return SDL_GL_GetSwapInterval(&taken) && taken == refreshes;
        }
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
}

/// <summary>What the system draws around a window's content, in window units.</summary>
readonly record struct WindowFrame(int Left, int Top, int Right, int Bottom)
{
    /// <summary>Room for a title bar, for systems that tell the frame only once the window is shown.</summary>
    public static WindowFrame Usual(float scale) => new((int)(4 * scale), (int)(36 * scale), (int)(4 * scale), (int)(4 * scale));

    /// <summary>
    /// The place of a new window's content: in the middle of the free part of the display, with its frame, and shrunk in its shape
    /// if it would be too large.
    /// </summary>
    /// <param name="scale">How much larger the player has everything shown than usual.</param>
    /// <param name="room">The display without the system's bars, counted from the upper left corner.</param>
    public Area Place(int width, int height, float scale, Area room)
    {
        var size = new Vector2(width, height);
        return Rescale(new Area(Within(room).Center - size / 2, size), scale, room);
    }

    /// <summary>A window's content made larger or smaller around its middle, but as a whole on the display.</summary>
    public Area Rescale(Area content, float change, Area room)
    {
        var free = Within(room);
        change = Math.Min(change, Math.Min(free.Width / content.Width, free.Height / content.Height));
        var size = new Vector2(MathF.Floor(content.Width * change), MathF.Floor(content.Height * change));
        return new Area(Vector2.Clamp(content.Center - size / 2, free.Min, free.Max - size), size);
    }

    /// <summary>The part of the display in which a window's content can stand.</summary>
    Area Within(Area room) => new(room.X + Left, room.Y + Top, room.Width - Left - Right, room.Height - Top - Bottom);
}
