using Engine.Maths;

namespace Engine.Drawing;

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
        var free = new Area(room.X + Left, room.Y + Top, room.Width - Left - Right, room.Height - Top - Bottom);
        scale = Math.Min(scale, Math.Min(free.Width / width, free.Height / height));
        var size = new System.Numerics.Vector2(MathF.Floor(width * scale), MathF.Floor(height * scale));
        return new Area(free.Center - size / 2, size);
    }
}
