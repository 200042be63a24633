/*
 * Checks with plain numbers, and no window, how WindowFrame.Fit sizes and places a window in the
 * free room of a display. The size asked for shrinks in proportion until it fits together with its
 * frame, and the place is then moved until the whole lies inside.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Engine.Tests.Drawing;

public sealed class WindowFrameTests
{
    /// <summary>A frame with a title bar of 30, above a task bar of 40.</summary>
    [Theory]
    [InlineData(1366, 768, 1, 388, 690)]
    [InlineData(1920, 1080, 1, 540, 960)]
    [InlineData(1920, 1080, 1.25f, 563, 1002)]
    [InlineData(3840, 2160, 2, 1080, 1920)]
    [InlineData(480, 1080, 1, 464, 824)]
    public void A_new_window_is_as_large_as_the_player_has_things_and_always_whole(
        int displayWidth, int displayHeight, float scale, int width, int height)
    {
        var frame = new WindowFrame(Left: 8, Top: 30, Right: 8, Bottom: 8);
        var room = new Area(0, 0, displayWidth, displayHeight - 40);

        // On 1366 x 768 the room is 728 high; less 38 for the frame leaves 690, and 690 * 9 / 16
        // gives 388, rounded down. On the 480 wide display the width decides: 480 - 16 = 464.
        var place = frame.Fit(room.Center, new Vector2(540, 960) * scale, room);

        Assert.Equal((width, height), (place.Width, place.Height));
        Assert.InRange(place.X - frame.Left, 0, room.Width - width - 16);
        Assert.InRange(place.Y - frame.Top, 0, room.Height - height - 38);
    }

    /// <summary>From a display on the left to one of 1920 x 1080 on its right, with the window's middle just across the edge.</summary>
    [Theory]
    [InlineData(1080, 1920, 0.5f, 540, 960)]
    [InlineData(540, 960, 1.5f, 563, 1002)]
    [InlineData(1000, 1800, 1 / 1.5f, 556, 1002)]
    public void A_window_on_another_display_looks_as_large_as_before_and_is_whole(
        int width, int height, float change, int newWidth, int newHeight)
    {
        var frame = new WindowFrame(Left: 8, Top: 30, Right: 8, Bottom: 8);
        var room = new Area(2560, 0, 1920, 1040);

        // The middle lies 10 pixels inside the room's left edge, so half the window would hang
        // over it. Fit must push it right until its frame touches the edge.
        var place = frame.Fit(new Vector2(2570, 100 + height / 2), new Vector2(width, height) * change, room);

        Assert.Equal((newWidth, newHeight), (place.Width, place.Height));
        Assert.Equal(room.X + frame.Left, place.X);
        Assert.InRange(place.Y - frame.Top, 0, room.Height - newHeight - 38);
    }
}
