using Core;
using Core.UI;
using Engine.Audio;
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.UI.Painting;

namespace Driver;

/// <summary>
/// Plays as in a Full HD window on a graphics card, which the machines that run the tests don't have: with the memory and the
/// reading ahead of one, and at the pace of its display.
/// </summary>
static class CardCommands
{
    const string FullHd = "1920x1080";

    /// <summary>A tenth of a second, as the largest atlases take on a modest laptop.</summary>
    const int FramesToRead = 6;

    /// <summary>The world in a few pixels: it needs the same pictures, and takes far less time.</summary>
    static readonly DrawQuality s_tiny = DrawQuality.Full with { Name = "tiny", Samples = 1, MaxWorldPixels = 160 * 90 };

    static readonly List<string> s_late = [];
    static SimulatedDisplay? s_display;

    [Command("card RATE", "plays as in a Full HD window on a graphics card, with a display of RATE Hz", BeforeStart = true)]
    static void PlayOnCard(Session session, float rate)
    {
        if (session.IsRunning) throw new ScriptException("this has to come before the start.");
        (Texture.ReadsAhead, AudioClip.DecodesFiles) = (true, true);
        session.Progress.Size = FullHd;
        session.Started += () =>
        {
            var device = GraphicsDevice.Current ?? throw new ScriptException("nothing can be drawn here; is OpenGL installed?");
            device.IsSoftware = false;
            TextureBudget.FramesToRead = FramesToRead;
            TextureBudget.FitToWindow();
            TextureBudget.Waited += NoteWait;
            DrawQuality.Current = s_tiny;
            FrameLoop.Add(FrameStep.BeforeUpdate, int.MinValue, () => Screen.RefreshRate = rate);
            FrameLoop.Add(FrameStep.FrameEnd, 0, LoadPictures);
            s_display = new SimulatedDisplay(session, device);
        };
    }

    [Command("vsync RATE", "with \"card\": the driver waits for a display of RATE Hz, whatever the system reports; with 0 for none")]
    static void WaitFor(Session session, float rate) => FindDisplay().TrueRate = rate;

    [Command("show MILLISECONDS SECONDS",
        "with \"card\": looks on for SECONDS at the display's pace, while a picture in full quality takes the card MILLISECONDS")]
    static void Show(Session session, float milliseconds, float seconds) => Show(milliseconds, seconds, hitch: 0);

    [Command("show hitch MILLISECONDS SECONDS", "like \"show\", but one picture in the middle takes a tenth of a second longer")]
    static void ShowHitch(Session session, float milliseconds, float seconds) => Show(milliseconds, seconds, hitch: 0.1);

    static void Show(float milliseconds, float seconds, double hitch)
    {
        var display = FindDisplay();
        FrameLoop.Remove(FrameStep.FrameEnd, LoadPictures);
        display.Show(milliseconds / 1000, seconds, hitch);
        DrawQuality.Current = s_tiny;
        FrameLoop.Add(FrameStep.FrameEnd, 0, LoadPictures);
    }

    static SimulatedDisplay FindDisplay() => s_display ?? throw new ScriptException("\"card\" has to come first.");

    [Topic("display", "of the last \"show\": pictures a second, how many of them were seen for longer or shorter, and the quality")]
    static object? Display() => s_display?.Figures;

    [Topic("late", "with \"card\": the count of textures that a picture had to wait for; which, and on what screens", OnRequest = true)]
    static object Late() => new { s_late.Count, Textures = s_late };

    /// <summary>Loads what a picture of each frame would need. Only one a second is really drawn.</summary>
    static void LoadPictures()
    {
        if (!FrameLoop.IsDrawing)
        {
            Sheets.Update();
            Sheets.LoadTextures();
            TextureBudget.EndFrame();
        }

        FrameLoop.IsDrawing = Time.Frame % Session.FramesIn(1) == 0;
    }

    /// <summary>Before the menu is built there is nothing that could stutter.</summary>
    static void NoteWait(Texture texture)
    {
        if (UIController.Instance == null || LoadingScreen.CoversAll) return;
        s_late.Add($"{texture.Name} on {string.Join(' ', ScreenTopics.Screens())}");
    }
}
