using System.Diagnostics;
using Desktop;
using Desktop.Start;
using Engine.Drawing;
using Engine.Loop;

namespace Driver;

/// <summary>Starting, stopping and killing the program.</summary>
sealed partial class Session
{
    /// <summary>An offscreen window's drawable can't grow beyond the size that it was opened with.</summary>
    const string LargestSize = "2560x2560";

    /// <summary>Between two lives, as if the player came back a little later.</summary>
    static readonly TimeSpan s_pause = TimeSpan.FromSeconds(5);

    GameProgram? m_game;

    /// <summary>Raised when the program is initialised, before its first frame.</summary>
    public event Action? Started;

    /// <summary>Raised just before the program ends, by a normal quit or by "kill".</summary>
    public event Action? Ending;

    public bool IsRunning => m_game != null;

    /// <summary>Start options, placed before those of the "start" line. Muted, the sound advances with the frames.</summary>
    public List<string> Options { get; } = ["--mute", "--language", "en", "--size", LargestSize];

    public void Start(IEnumerable<string> options)
    {
        Ledger.Connect(this);
        string[] language = Progress.Look == Look.Turkish ? ["--language", "tr"] : [];
        m_game = new GameProgram(StartOptions.Parse([.. Options, .. language, "--data", App.DataFolder, .. options]));
        Device.Install();
        ScreenCheck.Connect();
        Started?.Invoke();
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

    void EndLife()
    {
        (Progress.Now, Progress.SinceBoot) = (Clock.GetUtcNow() + s_pause, Clock.SinceBoot + s_pause);
        Progress.LivesPlayed++;
        Progress.Write(m_folder);
    }
}
