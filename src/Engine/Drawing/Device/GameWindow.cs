using Engine.Assets;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;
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

    readonly SDL_Window* m_window;
    readonly SDL_GLContextState* m_context;

    GameWindow(SDL_Window* window, SDL_GLContextState* context)
    {
        m_window = window;
        m_context = context;
    }

    public static GameWindow? Current { get; private set; }

    /// <summary>Why the last <see cref="Open"/> gave no window.</summary>
    public static string? Problem { get; private set; }

    /// <summary>
    /// Opens the window and the <see cref="GraphicsDevice"/>. Null without a display: the game then runs without being seen.
    /// The size is in window units, which are larger than pixels on dense displays.
    /// </summary>
    public static GameWindow? Open(string title, int width, int height)
    {
        // A finger must not arrive a second time as a mouse.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0"u8);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) return Fail();

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, (int)SDL_GLContextFlag.SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);

        // The device draws into its own render targets; the window only receives the finished image.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        var window = SDL_CreateWindow(
            title, width, height,
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE
            | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        if (window == null) return Fail();
        SDL_SetWindowMinimumSize(window, Math.Min(LeastSize, width), Math.Min(LeastSize, height));
        var context = SDL_GL_CreateContext(window);
        if (context == null)
        {
            SDL_DestroyWindow(window);
            return Fail();
        }

        Current = new GameWindow(window, context);
        Current.ReadSize();
        GraphicsDevice.Open(GL.GetApi(static name => SDL_GL_GetProcAddress(name)));
        FrameLoop.Add(FrameStep.Input, -200, Current.ReportEvents);
        FrameLoop.Add(FrameStep.Drawing, PresentOrder, Current.Present);
        return Current;

        static GameWindow? Fail()
        {
            Problem = SDL_GetError();
            return null;
        }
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
        using var codec = SKCodec.Create(ContentFiles.FullPath(path + ".png"));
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
        FrameLoop.Remove(FrameStep.Input, ReportEvents);
        FrameLoop.Remove(FrameStep.Drawing, Present);
        GraphicsDevice.Close();
        Current = null;
        SDL_GL_DestroyContext(m_context);
        SDL_DestroyWindow(m_window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    void Present()
    {
        GraphicsDevice.Current!.Window.CopyTo(0);
        SDL_GL_SwapWindow(m_window);
    }

    void ReadSize()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(m_window, &width, &height);
        Screen.Density = SDL_GetWindowPixelDensity(m_window);
        Screen.Dpi = 96 * SDL_GetWindowDisplayScale(m_window);
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(m_window));
        if (mode != null && mode->refresh_rate > 0) Screen.RefreshRate = mode->refresh_rate;
        Screen.Resize(width, height);
        SDL_Rect safe;
        if (SDL_GetWindowSafeArea(m_window, &safe))
            Screen.SafeArea = new Area(
                safe.x * Screen.Density, height - (safe.y + safe.h) * Screen.Density,
                safe.w * Screen.Density, safe.h * Screen.Density);
    }
}
