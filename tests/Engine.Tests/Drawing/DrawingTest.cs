using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine.Tests.Drawing;

/// <summary>
/// Base of tests that check rendered pixels. They draw offscreen; on a machine without OpenGL they pass without checking, and one of
/// <see cref="WindowTests"/> fails to say so.
/// </summary>
public abstract class DrawingTest : EngineTest
{
    protected const int Width = 200, Height = 100;

    static readonly GameWindow? s_window = OpenOffScreen();

    protected DrawingTest()
    {
        FrameLoop.IsDrawing = true;
        Screen.Resize(Width, Height);
    }

    protected static bool CanDraw => s_window != null;

    /// <summary>Runs a frame and returns its picture.</summary>
    protected static SKBitmap DrawFrame()
    {
        SKBitmap? picture = null;
        Action take = () => picture = Screenshot.Take();
        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder - 1, take);
        RunFrames(1);
        FrameLoop.Remove(FrameStep.Drawing, take);
        return picture!;
    }

    /// <summary>The colour at a point counted from the lower left corner.</summary>
    protected static SKColor At(SKBitmap picture, int x, int y) => picture.GetPixel(x, picture.Height - 1 - y);

    protected static void AssertColor(Color expected, SKColor actual, int tolerance = 12)
    {
        var wanted = expected.ToRgba32();
        bool near = Near(wanted, actual.Red) && Near(wanted >> 8, actual.Green) && Near(wanted >> 16, actual.Blue);
        Assert.True(near, $"expected {expected}, got {actual}");

        bool Near(uint a, byte b) => Math.Abs((byte)a - b) <= tolerance;
    }

    static GameWindow? OpenOffScreen()
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        DrawingModule.Connect();
        return GameWindow.Open("Test", Width, Height);
    }
}
