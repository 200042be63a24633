using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.Objects;

namespace Engine.Tests.Drawing;

public sealed class PaceTests : EngineTest
{
    const double Seconds = 20;

    readonly ManualTimeProvider m_clock = new(default);

    [Theory]
    [InlineData(0, 16, 1, 60)]
    [InlineData(1, 40, 1, 23)]
    [InlineData(1, 115, 1, 8)]
    [InlineData(0, 300, 0.56, 3.3)]  // beyond eight pictures a second the game slows down
    [InlineData(40, 10, 0.42, 7.7)]  // logic that can't keep up still leaves time for pictures
    public void Game_time_keeps_up_while_drawing_falls_behind(int logicMs, int drawingMs, double pace, double picturesASecond)
    {
        int pictures = Play(logicMs, drawingMs);

        Assert.Equal(pace, Time.Now / Seconds, 0.03);
        Assert.Equal(picturesASecond, pictures / Seconds, picturesASecond * 0.1);
        Assert.Equal(Seconds, Time.UnscaledNow, 0.5);
    }

    [Fact]
    public void A_window_without_focus_draws_ten_pictures_a_second_at_most()
    {
        App.SetFocus(false);

        Assert.InRange(Play(logicMs: 1, drawingMs: 2) / Seconds, 8, 10);
        Assert.Equal(1, Time.Now / Seconds, 0.01);
    }

    [Theory]
    [InlineData(60, 60, 60)]
    [InlineData(59.94f, 60, 59.94)]
    [InlineData(75, 60, 75)]
    [InlineData(100, 60, 100)]
    [InlineData(120, 60, 60)]
    [InlineData(144, 60, 72)]
    [InlineData(165, 60, 55)]
    [InlineData(240, 60, 60)]
    [InlineData(24, 60, 24)]    // a television
    [InlineData(0, 60, 60)]     // a display that doesn't say
    [InlineData(144, 120, 72)]  // a screen that scrolls
    [InlineData(240.1f, 120, 120.05)]
    [InlineData(60, 30, 30)]    // saving power
    public void Each_picture_is_shown_for_whole_refreshes(float refreshRate, int wantedRate, double pictures) =>
        Assert.Equal(pictures, 1 / DisplayPace.For(refreshRate, wantedRate).PictureSeconds, 0.01);

    [Fact]
    public void Motion_is_even_though_rounds_begin_unevenly()
    {
        const double Picture = 1.0 / 72;
        Time.MaxDelta = 0.0187f;
        var pacer = new FramePacer(m_clock) { PictureSeconds = Picture };
        var steps = new List<double>();
        for (int i = 0; i < 200; i++)
        {
            // By turns 2 ms early and late, on a display that is a little slower than it says.
            m_clock.Advance(TimeSpan.FromSeconds(Picture * 1.001 + (i % 2 == 0 ? 0.002 : -0.002)));
            double before = Time.UnscaledNow;
            pacer.RunRound(drawInterval: 1);
            steps.Add(Time.UnscaledNow - before);
        }

        Assert.All(steps, step => Assert.Equal(Picture, step, 0.0003));
        Assert.Equal(m_clock.GetElapsedTime(0).TotalSeconds, steps.Sum(), 0.005);
    }

    /// <param name="waitsFor">The rate of the display that the driver waits for; 0 if it waits for none.</param>
    [Theory]
    [InlineData(60, 59.96)]
    [InlineData(144, 143.98)]
    [InlineData(60, 0)]
    public void Each_picture_moves_the_game_by_its_time_on_the_display(float refreshRate, double waitsFor)
    {
        var (shown, steps) = Show(refreshRate, waitsFor, drawing: 0.002);

        double due = DisplayPace.For(refreshRate, Time.TargetFrameRate).PictureSeconds;
        Assert.All(steps.Skip(100), step => Assert.Equal(due, step, due * 0.02));
        if (waitsFor > 0) Assert.All(shown.Zip(shown.Skip(1)).Skip(100), pair => Assert.Equal(due, pair.Second - pair.First, due * 0.02));
    }

    [Theory]
    [InlineData(144, 0.002)]
    [InlineData(144, 0.009)]
    [InlineData(120, 0.013)]
    public void A_driver_that_waits_for_a_slower_display_gets_each_picture_once(float refreshRate, double drawing)
    {
        var (shown, _) = Show(refreshRate, waitsFor: 60, drawing);

        Assert.Equal(60, shown.Count / shown[^1], 1.0);
    }

    /// <param name="milliseconds">What a picture takes the card, from the best quality to the cheapest.</param>
    [Theory]
    [InlineData(new[] { 8, 6, 4, 2 }, 60, "full")]
    [InlineData(new[] { 20, 12, 8, 4 }, 60, "plain")]
    [InlineData(new[] { 90, 60, 30, 20 }, 60, "least")]
    [InlineData(new[] { 8, 6, 4, 2 }, 1, "full")] // a display that is switched off isn't a slow card
    public void Quality_falls_until_the_card_keeps_up_in_a_level(int[] milliseconds, int refreshRate, string quality)
    {
        double done = 0, shown = 0;
        var watch = new QualityWatch(m_clock, new WindowPacer(m_clock, static _ => { }), () => Pass(done - Now));
        Play();
        Assert.Equal(DrawQuality.Full, DrawQuality.Current);
        new SceneObject("Sun").Add<SunLight>();
        Play();
        Assert.Equal(quality, DrawQuality.Current.Name);

        // One picture waits for its refresh while the next is drawn.
        void Play()
        {
            for (double end = Now + 60; Now < end;)
            {
                watch.BeginPicture();
                done = Math.Max(Now, done) + milliseconds[DrawQuality.All.ToList().IndexOf(DrawQuality.Current)] / 1000.0;
                watch.EndPicture();
                Pass(shown - Now);
                shown = Math.Max(Math.Ceiling(done * refreshRate), Math.Round(shown * refreshRate) + 1) / refreshRate;
            }
        }
    }

    double Now => m_clock.GetElapsedTime(0).TotalSeconds;

    void Pass(double seconds) => m_clock.Advance(TimeSpan.FromSeconds(Math.Max(seconds, 0)));

    /// <summary>Runs rounds as the window does, on a display that says its rate.</summary>
    /// <param name="waitsFor">The rate that the driver waits for; 0 if it doesn't wait.</param>
    /// <returns>When each picture was shown, and by how much each round has moved the game.</returns>
    (List<double> Shown, List<double> Steps) Show(float refreshRate, double waitsFor, double drawing)
    {
        Screen.RefreshRate = refreshRate;
        Time.MaxDelta = 0.0187f;
        var pacer = new WindowPacer(m_clock, seconds => Pass(seconds + 0.0003));
        List<double> shown = [0, 0], steps = [];
        FrameLoop.Add(FrameStep.Drawing, 0, Present);
        for (int i = 0; i < 2000; i++)
        {
            pacer.Wait();
            double before = Time.UnscaledNow;
            pacer.RunRound(drawInterval: 1);
            steps.Add(Time.UnscaledNow - before);
        }

        FrameLoop.Remove(FrameStep.Drawing, Present);
        return (shown, steps);

        void Present()
        {
            Pass(drawing + Time.Frame % 7 * 0.0004);
            double begin = Now, last = shown[^1];
            int swaps = 0;
            do last = Swap(last);
            while (pacer.ShowsAgain(++swaps, Now - begin));
            shown.Add(last);
        }

        // One picture waits for its refresh while the next is drawn.
        double Swap(double last)
        {
            if (waitsFor == 0) return Now;
            Pass(last - Now);
            return Math.Max(Math.Ceiling(Now * waitsFor), Math.Round(last * waitsFor) + 1) / waitsFor;
        }
    }

    /// <summary>Runs rounds as the window does, at 60 a second at most, and counts the pictures.</summary>
    int Play(int logicMs, int drawingMs)
    {
        int pictures = 0;
        Time.MaxDelta = 0.0187f;
        var pacer = new FramePacer(m_clock);
        FrameLoop.Add(FrameStep.Update, 0, Think);
        FrameLoop.Add(FrameStep.Drawing, 0, Draw);
        while (m_clock.GetElapsedTime(0).TotalSeconds < Seconds)
        {
            m_clock.Advance(TimeSpan.FromSeconds(Math.Max(FrameSeconds - pacer.SecondsSinceRound, 0)));
            pacer.RunRound(drawInterval: 1);
        }

        FrameLoop.Remove(FrameStep.Update, Think);
        FrameLoop.Remove(FrameStep.Drawing, Draw);
        FrameLoop.IsDrawing = true;
        return pictures;

        void Think() => m_clock.Advance(TimeSpan.FromMilliseconds(logicMs));

        void Draw()
        {
            m_clock.Advance(TimeSpan.FromMilliseconds(drawingMs));
            pictures++;
        }
    }
}
