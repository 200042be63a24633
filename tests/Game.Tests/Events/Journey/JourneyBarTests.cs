using Core.LiveOps.Journey;

namespace Game.Tests.Events;

public sealed class JourneyBarTests
{
    readonly List<JourneyRowData> m_entries = [Rung(5), Rung(10, JourneyRewardKind.Meta), Rung(15), Rung(16)];
    readonly JourneyBar m_bar;

    public JourneyBarTests()
    {
        m_bar = new JourneyBar(m_entries);
        m_bar.SetGeometry(JourneyRewardKind.Regular, new(RowHeight: 200, PieceBottom: 10, SlotCentre: 60, BarEntry: 10));
        m_bar.SetGeometry(JourneyRewardKind.Meta, new(400, 20, 20, 20, AuthoredSlotTop: 300));
    }

    [Theory]
    [InlineData(4, 0)]
    [InlineData(5, 50)]      // the middle of the first slot
    [InlineData(8, 155)]     // half the way from its top to the postcard
    [InlineData(10, 210)]
    [InlineData(11, 510)]
    [InlineData(15, 650)]
    [InlineData(17, 900)]    // past two slots that overlap
    public void Levels_and_pixels_convert_both_ways(float level, float pixel) =>
        Assert.Equal((pixel, level), (m_bar.LevelToPixel(level), m_bar.PixelToLevel(pixel)));

    [Theory]
    [InlineData(4, 0, false)]
    [InlineData(5, 50, false)]
    [InlineData(8, 155, false)]
    [InlineData(10, 210, false)]
    [InlineData(12, 210, true)]
    public void A_row_is_filled_as_far_as_the_table_says(float level, float height, bool goesOn)
    {
        m_bar.ApplyFillFractions(level);
        var row = m_entries[0];
        float filled = JourneyProgressFill.ComposeHeight(row.SlotFill, row.TopFill, m_bar.CentreOffsetFor(0), 100,
            m_bar.TotalSpanFor(0));
        Assert.Equal((height, goesOn), (filled, row.AboveStarted));
    }

    static JourneyRowData Rung(int level, JourneyRewardKind kind = JourneyRewardKind.Regular) =>
        new($"{level}", level, kind, [], null, false, false, false, false, false);
}
