using System.Globalization;
using System.Numerics;
using Core.Gameplay;
using Desktop;
using Desktop.Start;
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Engine.UI;

namespace Driver;

/// <summary>Plays one life of the program: the real thing, at a fixed frame step, as fast as it goes.</summary>
sealed class ScriptPlayer(string output, string dataFolder, TimeSpan elapsed)
{
    /// <summary>Remembers how far the script's clock has come, for the next life.</summary>
    public const string ClockFile = "driver-clock";

    const double FrameSeconds = 1.0 / 60;

    /// <summary>Off the screen, a window never gets more room to draw on than it was opened with.</summary>
    const string LargestSize = "2560x2560";

    /// <summary>A Monday morning, so that what depends on the date is the same in every run.</summary>
    static readonly DateTimeOffset s_firstDay = new(2026, 1, 5, 10, 0, 0, TimeSpan.Zero);

    readonly ManualTimeProvider m_clock = new(s_firstDay + elapsed);
    string m_size = "1080x1920";
    GameProgram? m_game;
    SoundRecorder? m_recorder;

    public int Play(List<ScriptLine> lines)
    {
        Rng.Shared = new Rng(1);
        Time.Provider = m_clock;
        FrameLoop.IsDrawing = false;
        foreach (var line in lines)
        {
            try { Run(line); }
            catch (Exception e) when (e is ScriptException or StartException or FormatException)
            {
                throw new ScriptException($"Line {line.Number}: {line.Text}: {e.Message}");
            }
        }

        Stop();
        return 0;
    }

    void Run(ScriptLine line)
    {
        string[] a = line.Arguments;
        if (m_game == null && line.Command is not ("size" or "start")) throw new ScriptException("the program has not been started.");
        switch (line.Command)
        {
            case "size": Resize(a[0]); break;
            case "start": Start(a); break;
            case "wait": RunFrames(Number(a[0])); break;
            case "until": Until(a[0], a[1], Number(a[2])); break;
            case "tap": Tap(a.Length == 2 ? new Vector2(Number(a[0]), Screen.Height - Number(a[1])) : PlaceFinder.Find(a[0])); break;
            case "drag": Drag(Point(a[0], a[1]), Point(a[2], a[3]), Number(a[4])); break;
            case "key": Press(a[0]); break;
            case "type": PlayerInput.Report(new InputEvent(InputKind.Text, Text: line.Text["type".Length..].TrimStart())); RunFrames(2 * FrameSeconds); break;
            case "play": PlayLevel(Number(a[0])); break;
            case "shot": Shoot(a[0]); break;
            case "record": Record(a[0]); break;
            case "print": Console.WriteLine(StatePrinter.Describe()); break;
            case "stop": Stop(); break;
        }
    }

    void Resize(string size)
    {
        var (width, height) = StartOptions.ParseSize(size);
        m_size = size;
        if (GameWindow.Current is not { } window) return;
        window.Resize(width, height);
        RunFrames(2 * FrameSeconds);
    }

    void Start(string[] options)
    {
        // Without a sound card, the sound keeps pace with the frames.
        m_game = new GameProgram(StartOptions.Parse(["--mute", "--size", LargestSize, "--data", dataFolder, .. options]));
        Resize(m_size);
    }

    void RunFrames(double seconds)
    {
        for (double left = seconds; left > FrameSeconds / 2; left -= FrameSeconds) RunFrame();
    }

    void RunFrame()
    {
        m_clock.Advance(TimeSpan.FromSeconds(FrameSeconds));
        FrameLoop.RunFrame(FrameSeconds);
    }

    void Until(string kind, string name, float seconds)
    {
        Func<bool> isTrue = kind switch
        {
            "scene" => () => Scenes.IsLoaded(name),
            "object" => () => PlaceFinder.FindActive(name) != null,
            "text" => () => Scenes.FindComponents<Text>().Exists(text => text.Value == name),
            _ => throw new ScriptException("only a scene, an object or a text can be waited for."),
        };
        for (double left = seconds; !isTrue(); left -= FrameSeconds)
        {
            if (left <= 0) throw new ScriptException($"not so after {seconds} seconds; {StatePrinter.Describe()}");
            RunFrame();
        }
    }

    void PlayLevel(float seconds)
    {
        var player = new LevelPlayer();
        for (double left = seconds; left > 0 && !LevelPlayer.IsOver; left -= FrameSeconds)
        {
            player.Play();
            RunFrame();
        }

        if (LevelController.Instance == null || LevelController.Instance.State != AttemptState.Won)
            throw new ScriptException($"the level isn't won; {StatePrinter.Describe()}");
    }

    void Tap(Vector2 place)
    {
        Report(InputKind.TouchBegan, place);
        RunFrames(4 * FrameSeconds);
        Report(InputKind.TouchEnded, place);
        RunFrames(2 * FrameSeconds);
    }

    void Drag(Vector2 from, Vector2 to, float seconds)
    {
        Report(InputKind.TouchBegan, from);
        RunFrame();
        int steps = Math.Max(1, (int)Math.Round(seconds / FrameSeconds));
        for (int i = 1; i <= steps; i++)
        {
            Report(InputKind.TouchMoved, Vector2.Lerp(from, to, (float)i / steps));
            RunFrame();
        }

        Report(InputKind.TouchEnded, to);
        RunFrames(2 * FrameSeconds);
    }

    void Press(string name)
    {
        if (!Enum.TryParse<Key>(name, ignoreCase: true, out var key)) throw new ScriptException($"there is no key \"{name}\".");
        PlayerInput.Report(new InputEvent(InputKind.KeyDown, Key: key));
        RunFrames(2 * FrameSeconds);
        PlayerInput.Report(new InputEvent(InputKind.KeyUp, Key: key));
        RunFrames(FrameSeconds);
    }

    /// <summary>Draws one frame, and takes its picture before it would go to the screen.</summary>
    void Shoot(string name)
    {
        bool saved = false;
        void Save() => saved = Screenshot.Save(Path.Combine(output, name + ".png"));
        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder - 1, Save);
        FrameLoop.IsDrawing = true;
        RunFrame();
        FrameLoop.IsDrawing = false;
        FrameLoop.Remove(FrameStep.Drawing, Save);
        if (!saved) throw new ScriptException("nothing can be drawn here; is OpenGL installed?");
    }

    void Record(string name)
    {
        m_recorder?.Dispose();
        m_recorder = new SoundRecorder(Path.Combine(output, name + ".wav"));
    }

    void Stop()
    {
        if (m_game == null) return;
        m_recorder?.Dispose();
        m_recorder = null;
        m_game.Dispose();
        m_game = null;
        File.WriteAllText(Path.Combine(dataFolder, ClockFile), (m_clock.GetUtcNow() - s_firstDay).ToString());
    }

    static void Report(InputKind kind, Vector2 place) => PlayerInput.Report(new InputEvent(kind, Touch.MouseId, place));

    static Vector2 Point(string x, string y) => new(Number(x), Screen.Height - Number(y));

    static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
