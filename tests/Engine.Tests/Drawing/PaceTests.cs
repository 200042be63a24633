using Engine.Drawing;
using Engine.Loop;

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
    [InlineData(16, 1000, 0, "full")]
    [InlineData(33, 1000, 0, "full")]   // a display of 30 pictures a second
    [InlineData(16, 1000, 50, "full")]  // a hitch now and then
    [InlineData(50, 70, 0, "plain")]
    [InlineData(50, 1000, 0, "least")]
    public void Quality_falls_only_while_drawing_stays_slow(int drawingMs, int pictures, int hitchEvery, string quality)
    {
        var governor = new QualityGovernor(DrawQuality.Full);

        for (int i = 1; i <= pictures; i++) governor.Judge(hitchEvery > 0 && i % hitchEvery == 0 ? 2 : drawingMs / 1000.0);

        Assert.Equal(quality, governor.Quality.Name);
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
