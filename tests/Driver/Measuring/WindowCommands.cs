using Engine.Audio;
using Engine.Drawing;
using Engine.Loop;
using Engine.Objects;

namespace Driver;

/// <summary>Makes the program do the work of a player's window, which the driver otherwise skips.</summary>
static class WindowCommands
{
    /// <summary>Every nth frame is drawn.</summary>
    static int s_interval;

    [Command("window RATE", "unpacks ahead, decodes sounds and draws RATE pictures a second, in the quality that a player gets",
        BeforeStart = true)]
    static void Window(Session session, float rate)
    {
        if (session.IsRunning) throw new ScriptException("this has to come before the start.");
        (Texture.ReadsAhead, AudioClip.DecodesFiles) = (true, true);
        session.Options.AddRange(["--size", session.Progress.Size]);
        FirstPicture.Watch(session);
        s_interval = Session.FramesIn(1 / rate);
        session.Started += () =>
        {
            var device = GraphicsDevice.Current ?? throw new ScriptException("nothing can be drawn here; is OpenGL installed?");
            DrawQuality.Current = DrawQuality.For(device);
            Scenes.Loaded += (_, _) => FrameLoop.IsDrawing = true;
            FrameLoop.Add(FrameStep.FrameEnd, 0, ChoosePicture);
        };
    }

    [Command("slow RATE SECONDS", "plays the level at the window's own pace, while each picture takes the clock 1/RATE seconds")]
    static void PlaySlowly(Session session, float rate, float seconds)
    {
        var (pacer, player) = (new FramePacer(session.Clock), new LevelPlayer());
        bool choseBefore = FrameLoop.Remove(FrameStep.FrameEnd, ChoosePicture);
        for (int round = 0; round < rate * seconds; round++)
        {
            session.Clock.Advance(TimeSpan.FromSeconds(1 / rate));
            player.Play();
            pacer.RunRound(drawInterval: 1);
            session.BackgroundWork.Finish();
        }

        FrameLoop.IsDrawing = false;
        if (choseBefore) FrameLoop.Add(FrameStep.FrameEnd, 0, ChoosePicture);
    }

    static void ChoosePicture() => FrameLoop.IsDrawing = Time.Frame % s_interval == 0;
}
