using Desktop.Start;
using Engine.Audio;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Foundation;

namespace Driver;

/// <summary>One run of the real program, as commands see it: at a fixed frame step, as fast as possible.</summary>
sealed partial class Session
{
    public const double FrameSeconds = 1.0 / 60;

    readonly string m_folder;
    ScriptLine m_line = null!;

    /// <param name="folder">Lasts as long as the script.</param>
    public Session(string output, string folder)
    {
        (Output, m_folder) = (output, folder);
        Progress = Progress.Read(folder);
        Problems = new ProblemList(Progress);
        Clock = new ManualTimeProvider(Progress.Now - Progress.SinceBoot);
        Clock.Advance(Progress.SinceBoot);
        Time.Provider = Clock;
        App.DataFolder = Directory.CreateDirectory(Path.Combine(folder, "player")).FullName;
        Rng.Shared = new Rng(1);
        // Only screenshots are drawn, so most textures are never needed.
        (FrameLoop.IsDrawing, Texture.ReadsAhead) = (false, false);
        LogHandler.AddTarget(Problems);
    }

    /// <summary>The folder for pictures and recordings.</summary>
    public string Output { get; }

    public Progress Progress { get; }

    public ProblemList Problems { get; }

    public ManualTimeProvider Clock { get; }

    public BackgroundWork BackgroundWork { get; } = new();

    public FixedDevice Device { get; } = new();

    public void Play(List<ScriptLine> lines)
    {
        AudioClip.DecodesFiles = lines.Exists(line => line.Command.Name is "record");
        foreach (var line in lines) Play(line);
        Stop();
        Problems.Report(m_line);
        EndLife();
    }

    public void RunFrame()
    {
        RunGameFrame();
        BackgroundWork.Finish();
    }

    /// <summary>Runs a frame without waiting for other threads afterwards.</summary>
    public void RunGameFrame()
    {
        Clock.Advance(TimeSpan.FromSeconds(FrameSeconds));
        FrameLoop.RunFrame(FrameSeconds);
    }

    public void RunFrames(int count)
    {
        for (int i = 0; i < count; i++) RunFrame();
    }

    public void RunSeconds(double seconds) => RunFrames(FramesIn(seconds));

    /// <summary>False on timeout.</summary>
    public bool TryRunUntil(Func<bool> isDone, double seconds)
    {
        for (int left = FramesIn(seconds); !isDone(); left--)
        {
            if (left <= 0) return false;
            RunFrame();
        }

        return true;
    }

    public void RunUntil(Func<bool> isDone, double seconds)
    {
        if (!TryRunUntil(isDone, seconds)) throw Failure($"not so after {seconds:0.##} seconds");
    }

    /// <summary>The exception for a failed line; its message includes the game's current state.</summary>
    public ScriptException Failure(string reason) => new($"{reason}; {Topic.Summary(this)}");

    public static int FramesIn(double seconds) => (int)Math.Round(seconds / FrameSeconds);

    void Play(ScriptLine line)
    {
        m_line = line;
        try
        {
            if (line.Command.NeedsGame && !IsRunning) throw new ScriptException("the program has not been started.");
            line.Command.Run(this, line.Values);
        }
        catch (Exception e) when (e is ScriptException or StartException)
        {
            throw new ScriptException($"{line}: {e.Message}");
        }
        finally
        {
            Problems.Report(line);
        }
    }
}
