using System.Diagnostics;
using Desktop;
using Desktop.Start;
using Engine.Drawing;
using Engine.Loop;

namespace Driver;

/// <summary>The program's start and its ends.</summary>
sealed partial class Session
{
    /// <summary>Off the screen, a window never gets more room to draw on than it was opened with.</summary>
    const string LargestSize = "2560x2560";

    /// <summary>Between two lives, as if the player came back a little later.</summary>
    static readonly TimeSpan s_pause = TimeSpan.FromSeconds(5);

    GameProgram? m_game;

    /// <summary>The program stands, and its first frame comes next.</summary>
    public event Action? Started;

    /// <summary>The program is about to end, in order or by "kill".</summary>
    public event Action? Ending;

    public bool IsRunning => m_game != null;

    /// <summary>They come before those of the "start" line. Muted, the sound keeps pace with the frames.</summary>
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

    /// <summary>The game gets no last call: only what it had asked to save is on the disk.</summary>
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
        Progress.Now = Clock.GetUtcNow() + s_pause;
        Progress.LivesPlayed++;
        Progress.Write(m_folder);
    }
}
