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
/// reading ahead of one.
/// </summary>
static class CardCommands
{
    const string FullHd = "1920x1080";

    /// <summary>A tenth of a second, as the largest atlases take on a modest laptop.</summary>
    const int FramesToRead = 6;

    /// <summary>The world in a few pixels: it needs the same pictures, and takes far less time.</summary>
    static readonly DrawQuality s_tiny = DrawQuality.Full with { Name = "tiny", Samples = 1, MaxWorldPixels = 160 * 90 };

    static readonly List<string> s_late = [];

    [Command("card", "plays as in a Full HD window on a graphics card", BeforeStart = true)]
    static void PlayOnCard(Session session)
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
            FrameLoop.Add(FrameStep.FrameEnd, 0, LoadPictures);
        };
    }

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
