using System.Numerics;

namespace Engine.Input;

/// <summary>The window's drawable area, in pixels.</summary>
public static class Screen
{
    /// <summary>The size changed; called in the input step.</summary>
    public static event Action? Resized;

    public static int Width { get; private set; } = 1080;

    public static int Height { get; private set; } = 1920;

    /// <summary>Dots per inch, or 0 if unknown.</summary>
    public static float Dpi { get; set; }

    /// <summary>Pixels a window unit: 2 on a dense display.</summary>
    public static float Density { get; set; } = 1;

    public static float RefreshRate { get; set; } = 60;

    public static Vector2 Size => new(Width, Height);

    /// <summary>Called by the window or a test.</summary>
    public static void Resize(int width, int height)
    {
        if (width == Width && height == Height) return;
        (Width, Height) = (width, height);
        Resized?.Invoke();
    }
}
