using System.Diagnostics;
using Desktop;
using Desktop.Start;
using DorvoBrumo.Backend;
using Engine.Audio;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Foundation;

namespace Driver;

/// <summary>One run of the real program, as commands see it: at a fixed frame step, as fast as possible.</summary>
sealed class Session
{
    /// <summary>Shows the moment in which a line has failed.</summary>
    public const string FailurePicture = "failure";

    /// <summary>An offscreen window's drawable can't grow beyond the size that it was opened with.</summary>
    const string LargestSize = "2560x2560";

    /// <summary>Between two lives, as if the player came back a little later.</summary>
    static readonly TimeSpan s_pause = TimeSpan.FromSeconds(5);

    readonly Script m_script;
    readonly string m_folder;
    ScriptLine m_line = null!;
    GameProgram? m_game;

    /// <param name="folder">Lasts as long as the script.</param>
    public Session(Script script, string output, string folder)
    {
        (m_script, Output, m_folder) = (script, output, folder);
        Progress = Progress.Read(folder);
        Problems = new ProblemList(Progress);
        Clock = new ManualTimeProvider(Progress.Now);
        Time.Provider = Clock;
        App.DataFolder = Directory.CreateDirectory(Path.Combine(folder, "player")).FullName;
        Rng.Shared = new Rng(1);
        // Only screenshots are drawn, and what the game itself copies from the window, so most textures are never needed.
        (FrameLoop.IsDrawing, Texture.ReadsAhead) = (false, false);
        WindowPicture.Redraw = static () => FrameLoop.Run(FrameStep.Drawing);
        LogHandler.AddTarget(Problems);
    }

    /// <summary>How long each frame takes, in the game's time.</summary>
    public static double FrameSeconds { get; set; } = 1.0 / 60;

    /// <summary>Raised when the program is initialised, before its first frame.</summary>
    public event Action? Started;

    /// <summary>Raised when the game's services have been created, before their first frame.</summary>
    public event Action? ServicesStarted;

    /// <summary>Raised after each frame.</summary>
    public event Action? FrameRan;

    /// <summary>Raised just before the program ends, by a normal quit, by "kill" or because a line has failed.</summary>
    public event Action? Ending;

    /// <summary>The folder for pictures and recordings.</summary>
    public string Output { get; }

    /// <summary>What the script said before its current line.</summary>
    public List<string> LinesBefore =>
        [.. m_script.Lives.SelectMany(static life => life).TakeWhile(line => line != m_line).Select(static line => line.Text)];

    /// <summary>The script's line that is being played.</summary>
    public string Line => m_line.Text;

    public Progress Progress { get; }

    public ProblemList Problems { get; }

    public ManualTimeProvider Clock { get; }

    public BackgroundWork BackgroundWork { get; } = new();

    public FixedDevice Device { get; } = new();

    public bool IsRunning => m_game != null;

    /// <summary>Start options, placed before those of the "start" line. Muted, the sound advances with the frames.</summary>
    public List<string> Options { get; } = ["--mute", "--language", "en", "--size", LargestSize];

    public void Start(IEnumerable<string> options)
    {
        Ledger.Connect(this);
        CounterWatch.Connect(this);
        string[] language = Progress.Look == Look.Turkish ? ["--language", "tr"] : [];
        m_game = new GameProgram(StartOptions.Parse([.. Options, .. language, "--data", App.DataFolder, .. options]));
        Device.Install();
        ScreenCheck.Connect();
        Started?.Invoke();
        Service.WaitForInitialization(ServicesStarted, typeof(BackendService));
        Resize(Progress.Size);
    }

    public void Resize(string size)
    {
        var (width, height) = StartOptions.ParseSize(size);
        Progress.Size = size;
        if (!IsRunning) return;
        GameWindow.Current?.Resize(width, height);
        RunFrames(2);
    }

    public void Stop()
    {
        if (m_game == null) return;
        Ending?.Invoke();
        m_game.Dispose();
        m_game = null;
    }

    /// <summary>Ends the game without any callback: only what it had already asked to save is on disk.</summary>
    public void Kill()
    {
        Ending?.Invoke();
        BackgroundWork.Finish();
        Problems.Report(m_line);
        EndLife();
        Process.GetCurrentProcess().Kill();
    }

    public void Play(List<ScriptLine> lines)
    {
        AudioClip.DecodesFiles = lines.Exists(line => line.Command.Name is "record");
        try { foreach (var line in lines) Play(line); }
        catch
        {
            if (IsRunning) Ending?.Invoke();
            throw;
        }

        Stop();
        Problems.Report(m_line);
        EndLife();
    }

    public void RunFrame()
    {
        RunGameFrame();
        BackgroundWork.Finish();
        FrameRan?.Invoke();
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

    public void RunSeconds(double seconds)
    {
        int frames = FramesIn(seconds), resized = Progress.Look == Look.Resized ? frames / 2 : 0;
        if (resized > 0) RunInOtherShape(resized);
        RunFrames(frames - resized);
    }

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

    void RunInOtherShape(int frames)
    {
        var (width, height) = StartOptions.ParseSize(Progress.Size);
        GameWindow.Current?.Resize(width < height ? 2 * width : width / 2, height);
        RunFrames(frames);
        GameWindow.Current?.Resize(width, height);
    }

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
            if (IsRunning) OutputCommands.TakePicture(this, FailurePicture);
            throw new ScriptException($"{line}: {e.Message}");
        }
        finally
        {
            Problems.Report(line);
        }
    }

    void EndLife()
    {
        Progress.Now = Clock.GetUtcNow() + s_pause;
        Progress.LivesPlayed++;
        Progress.Write(m_folder);
    }
}
