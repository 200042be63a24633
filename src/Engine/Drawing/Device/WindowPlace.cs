using System.Numerics;
using Engine.Maths;
using SDL;
using static SDL.SDL3;

namespace Engine.Drawing;

/// <summary>
/// Keeps the window where the player wants it, and as large, but whole on its display. Where there is room again, it comes back.
/// </summary>
sealed unsafe class WindowPlace(SDL_Window* window)
{
    /// <summary>Height for the desktop's own bars, in window units, on Wayland: that doesn't tell where they are.</summary>
    const int UsualBars = 48;

    /// <summary>The system decides on the size meanwhile.</summary>
    const SDL_WindowFlags NotSizable =
        SDL_WindowFlags.SDL_WINDOW_FULLSCREEN | SDL_WindowFlags.SDL_WINDOW_MAXIMIZED | SDL_WindowFlags.SDL_WINDOW_MINIMIZED;

    /// <summary>What the player wants. The size is the one at a scale of 1.</summary>
    Vector2 m_center, m_size;

    /// <summary>What the window got last. If it has another place now, the player has chosen that.</summary>
    Area m_given;

    /// <summary>How much larger than usual everything was shown when the window got that.</summary>
    float m_scale = ScaleOf(window);

    /// <summary>A display has changed, and may have less room than before, or more.</summary>
    public bool IsDue { get; set; }

    Area Current
    {
        get
        {
            int x, y, width, height;
            SDL_GetWindowPosition(window, &x, &y);
            SDL_GetWindowSize(window, &width, &height);
            return new Area(x, y, width, height);
        }
    }

    /// <summary>For a new window: in the middle of the display, and larger where the player has everything shown larger.</summary>
    public void Choose(int width, int height)
    {
        // Wayland opens the window on a display of its own choice, and tells only then which one. Until then it has the size for the
        // tallest: if it grew where it stands, it could end below the edge.
        var display = VideoDriver.IsWayland ? FindTallestDisplay() : SDL_GetDisplayForWindow(window);
        (m_center, m_size) = (RoomOn(display).Center, new Vector2(width, height));
        Fit(display);
        IsDue = VideoDriver.IsWayland;
    }

    /// <summary>To be called in each round, but not while the player drags the window.</summary>
    public void Follow()
    {
        float scale = ScaleOf(window);
        bool isScaled = MathF.Abs(scale / m_scale - 1) > 0.01f;
        if (!IsDue && !isScaled || (SDL_GetWindowFlags(window) & NotSizable) != 0) return;

        // It is 0 while no display is switched on.
        if (!(scale > 0)) return;
        IsDue = false;
        var current = Current;
        if (current.Size != m_given.Size)
        {
            // A tiling Wayland desktop has given it another size, to fill.
            if (VideoDriver.IsWayland) return;
            m_size = current.Size / m_scale;
        }

        if (current != m_given) m_center = current.Center;
        m_scale = scale;
        Fit(SDL_GetDisplayForWindow(window));

        // Window managers take their time, and may decide otherwise.
        SDL_SyncWindow(window);
        m_given = Current;
    }

    void Fit(SDL_DisplayID display)
    {
        if (RoomOn(display) is not { Width: > 0 } room) return;
        int top, left, bottom, right;
        bool isKnown = SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right) && top > 0;
        var frame = isKnown ? new WindowFrame(left, top, right, bottom) : WindowFrame.Usual(m_scale);
        m_given = frame.Fit(m_center, m_size * m_scale, room);
        SDL_SetWindowSize(window, (int)m_given.Width, (int)m_given.Height);
        SDL_SetWindowPosition(window, (int)m_given.X, (int)m_given.Y);
    }

    /// <summary>How much larger than usual the player has things shown, where the system leaves that to the window.</summary>
    static float ScaleOf(SDL_Window* window) => SDL_GetWindowDisplayScale(window) / SDL_GetWindowPixelDensity(window);

    static Area RoomOn(SDL_DisplayID display)
    {
        SDL_Rect room;
        SDL_GetDisplayUsableBounds(display, &room);
        return new Area(room.x, room.y, room.w, room.h - (VideoDriver.IsWayland ? UsualBars : 0));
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
}

/// <summary>What the system draws around a window's content, in window units.</summary>
readonly record struct WindowFrame(int Left, int Top, int Right, int Bottom)
{
    /// <summary>Room for a title bar, for systems that tell the frame only once the window is shown.</summary>
    public static WindowFrame Usual(float scale) => new((int)(4 * scale), (int)(36 * scale), (int)(4 * scale), (int)(4 * scale));

    /// <summary>
    /// The place of a window's content around a point, but as a whole on the display, with its frame, and shrunk in its shape if it
    /// would be too large.
    /// </summary>
    /// <param name="room">The display without the system's bars, counted from the upper left corner.</param>
    public Area Fit(Vector2 center, Vector2 size, Area room)
    {
        var free = new Area(room.X + Left, room.Y + Top, room.Width - Left - Right, room.Height - Top - Bottom);
        size = Vector2.Round(size);
        size = Vector2.Truncate(size * Math.Min(1, Math.Min(free.Width / size.X, free.Height / size.Y)));
        return new Area(Vector2.Clamp(Vector2.Truncate(center - size / 2), free.Min, free.Max - size), size);
    }
}
