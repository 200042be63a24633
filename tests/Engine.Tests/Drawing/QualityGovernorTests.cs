using Engine.Drawing;

namespace Engine.Tests.Drawing;

public sealed class QualityGovernorTests
{
    const int LevelSeconds = 40;

    readonly QualityGovernor m_governor = new(DrawQuality.Full);

    /// <param name="milliseconds">What the card takes for a picture, from the best quality to the cheapest.</param>
    /// <param name="qualities">Those of the first levels, by their first letters: full, plain, lean, e for least.</param>
    [Theory]
    [InlineData(60, new[] { 8, 6, 4, 2 }, "ffffff")]
    [InlineData(24, new[] { 30, 20, 10, 5 }, "ffffff")]     // a slow display isn't a slow card
    [InlineData(60, new[] { 20, 12, 8, 4 }, "fppfpp")]      // 30 pictures become 60 with one step down
    [InlineData(60, new[] { 50, 25, 12, 8 }, "pllpll")]     // too slow to play: the first step comes within the level
    [InlineData(144, new[] { 12, 9, 7, 5 }, "ffffff")]      // 72 pictures are enough
    [InlineData(60, new[] { 25, 25, 24, 24 }, "fpleffff")]  // something else is slow, so looks aren't given up for it
    [InlineData(60, new[] { 65, 65, 65, 65 }, "effff")]     // the same, too slow to play
    public void Quality_settles_where_pictures_come_in_time(int refreshRate, int[] milliseconds, string qualities)
    {
        string seen = "";
        for (int level = 0; level < qualities.Length; level++) seen += PlayLevel(refreshRate, milliseconds);
        Assert.Equal(qualities, seen);
    }

    [Fact]
    public void A_step_up_that_fails_is_tried_ever_more_rarely()
    {
        string seen = "";
        for (int level = 0; level < 60; level++) seen += PlayLevel(60, [20, 12, 8, 4]);
        Assert.InRange(seen.Count(static quality => quality == 'f'), 3, 5);
    }

    [Fact]
    public void A_few_slow_seconds_are_forgotten_with_the_next_levels()
    {
        for (int i = 0; i < 20; i++) m_governor.Judge(0.2, 0.19, 1.0 / 60);
        Assert.Equal(DrawQuality.Plain, m_governor.Quality);
        for (int level = 0; level < 3; level++) PlayLevel(60, [8, 6, 4, 2]);
        Assert.Equal(DrawQuality.Full, m_governor.Quality);
    }

    [Fact]
    public void Slow_logic_and_hitches_cost_no_looks()
    {
        for (int i = 0; i < 3000; i++) m_governor.Judge(i % 50 == 0 ? 2 : 0.03, i % 50 == 0 ? 2 : 0.01, 1.0 / 60);
        m_governor.BeginLevel();
        Assert.Equal(DrawQuality.Full, m_governor.Quality);
    }

    /// <summary>The display shows a late picture only at its next turn. Returns the quality at the level's end.</summary>
    char PlayLevel(int refreshRate, int[] milliseconds)
    {
        m_governor.BeginLevel();
        var pace = DisplayPace.For(refreshRate, 60);
        for (double played = 0; played < LevelSeconds;)
        {
            double work = milliseconds[DrawQuality.All.ToList().IndexOf(m_governor.Quality)] / 1000.0;
            double seconds = Math.Max(Math.Ceiling(work * refreshRate), pace.Refreshes) / refreshRate;
            m_governor.Judge(seconds, seconds - 0.002, pace.PictureSeconds);
            played += seconds;
        }

        return m_governor.Quality == DrawQuality.Least ? 'e' : m_governor.Quality.Name[0];
    }
}
