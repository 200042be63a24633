/*
 * Checks where layouts put their children and how sizes travel between nested rectangles. Most
 * tests fill the box of 400 by 300 that the constructor makes, run a frame so that the layouts do
 * their work, and compare the strings PlaceOf returns. Small components at the end play the
 * difficult children: one whose height depends on its width, one that throws, and a log handler
 * that throws too. Changes only mark work to do, so places are read after RunFrames or an explicit
 * rebuild.
 */
using System.Numerics;
using Engine.Logging;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Layout;

namespace Engine.Tests.UI.Layout;

/// <summary>Rectangles are written as "left top width height", seen from the parent's upper left corner.</summary>
public sealed class LayoutTests : UiTest
{
    readonly SceneObject m_box;

    public LayoutTests() => m_box = Box("box", 0, 0, 400, 300);

    [Theory]
    [InlineData(Alignment.UpperLeft, "10 20 50 30", "70 20 80 60")]
    [InlineData(Alignment.LowerRight, "250 250 50 30", "310 220 80 60")]
    [InlineData(Alignment.MiddleCenter, "130 135 50 30", "190 120 80 60")]
    public void Children_that_keep_their_size_stand_in_line(Alignment alignment, string first, string second)
    {
        var layout = m_box.Add<HorizontalLayout>();
        (layout.Padding, layout.Spacing, layout.Alignment) = (new Vector4(10, 20, 10, 20), 10, alignment);
        var (a, b) = (Box("a", 0, 0, 50, 30, m_box), Box("b", 0, 0, 80, 60, m_box));
        // For LowerRight the line is built from the right: b starts at 400 - 10 - 80 = 310 and a
        // at 310 - 10 - 50 = 250. Vertically each child is aligned by itself, so a stands at 300 -
        // 20 - 30 = 250 and b at 220.
        RunFrames(1);
        Assert.Equal((first, second), (PlaceOf(a), PlaceOf(b)));
    }

    [Theory]
    [InlineData(400, "0 0 100 300", "100 0 100 300")] // nobody takes the rest
    [InlineData(150, "0 0 75 300", "75 0 75 300")]    // halfway between minimum and preferred
    [InlineData(60, "0 0 50 300", "50 0 50 300")]     // never below the minimum
    public void Controlled_children_share_the_room(float width, string first, string second)
    {
        var layout = m_box.Add<HorizontalLayout>();
        (layout.ControlWidth, layout.ControlHeight, layout.ExpandHeight) = (true, true, true);
        var (a, b) = (Box("a", 0, 0, 1, 1, m_box), Box("b", 0, 0, 1, 1, m_box));
        var (wishA, wishB) = (a.Add<LayoutElement>(), b.Add<LayoutElement>());
        (wishA.MinWidth, wishA.PreferredWidth) = (50, 100);
        (wishB.MinWidth, wishB.PreferredWidth) = (50, 100);
        // At 150 the minimums take 100 and the preferred sizes want 200, so each child gets half
        // of its extra 50, which makes 75. At 60 the children keep 50 each and reach beyond the
        // box.
        Rect.Of(m_box)!.Width = width;
        RunFrames(1);
        Assert.Equal((first, second), (PlaceOf(a), PlaceOf(b)));
    }

    [Fact]
    public void Every_change_of_the_children_is_seen_before_the_next_drawing()
    {
        var layout = m_box.Add<VerticalLayout>();
        layout.Spacing = 10;
        var rows = new[] { "a", "b", "c", "d" }.Select(name => Box(name, 0, 0, 100, 40, m_box)).ToArray();
        AssertTops("a0 b50 c100 d150");
        rows[0].SetActive(false);
        AssertTops("b0 c50 d100");
        // An ignored child keeps the place it had, so b stays at 0 in all lines that follow while
        // the others move up as if it were not there.
        rows[1].Add<LayoutElement>().IgnoreLayout = true;
        AssertTops("b0 c0 d50");
        rows[3].SiblingIndex = 0;
        AssertTops("d0 b0 c50");
        rows[3].Destroy();
        AssertTops("b0 c0");
        Rect.Of(rows[2])!.Height = 60;
        rows[0].SetActive(true);
        AssertTops("a0 b0 c50");

        void AssertTops(string expected)
        {
            RunFrames(1);
            var shown = m_box.Children.ToArray().Where(c => c.ActiveSelf);
            // The second number of a place is its top. Inactive children are left out because a
            // layout doesn't move them and their old places would say nothing.
            Assert.Equal(expected, string.Join(" ", shown.Select(c => c.Name + PlaceOf(c).Split(' ')[1])));
        }
    }

    [Fact]
    public void A_destroyed_child_does_not_count_when_a_layout_is_rebuilt_at_once()
    {
        m_box.Add<VerticalLayout>();
        var (a, b) = (Box("a", 0, 0, 100, 40, m_box), Box("b", 0, 0, 100, 40, m_box));
        a.Destroy();
        // No frame runs between Destroy and this call, so the layout itself must skip the
        // destroyed child. If a still counted, b would stand at 40.
        Layouts.RebuildNow(Rect.Of(m_box)!);
        Assert.Equal("0 0 100 40", PlaceOf(b));
    }

    [Fact]
    public void A_list_grows_with_what_its_rows_hold()
    {
        var list = m_box.Add<VerticalLayout>();
        m_box.Add<SizeFitter>().Vertical = FitMode.Preferred;
        (list.Spacing, list.ControlWidth, list.ExpandWidth) = (10, true, true);
        var (first, second) = (Box("row", 0, 0, 10, 10, m_box), Box("row", 0, 0, 10, 10, m_box));
        foreach (var row in new[] { first, second })
        {
            row.Add<SizeFitter>().Vertical = FitMode.Preferred;
            row.Add<VerticalLayout>().Padding = new Vector4(5);
        }

        var item = Box("item", 0, 0, 30, 50, first);
        Box("item", 0, 0, 30, 20, second);
        // Sizes have to be settled from the inside out within one frame: the rows become 50 + 2 *
        // 5 = 60 and 20 + 2 * 5 = 30 high, the second starts at 60 + 10 = 70, and the box ends at
        // 100.
        RunFrames(1);
        Assert.Equal(("0 0 400 60", "0 70 400 30", 100f), (PlaceOf(first), PlaceOf(second), Rect.Of(m_box)!.Height));

        // The change lies two levels below the box and must still reach it: the first row grows to
        // 90, the second moves to 100, and the box becomes 130 high.
        Rect.Of(item)!.Height = 80;
        RunFrames(1);
        Assert.Equal(("0 100 400 30", 130f), (PlaceOf(second), Rect.Of(m_box)!.Height));
    }

    [Fact]
    public void A_text_is_asked_for_its_height_once_its_width_is_known()
    {
        m_box.Add<VerticalLayout>().ControlHeight = true;
        var text = Box("text", 0, 0, 200, 10, m_box);
        text.Add<Wrapping>();
        RunFrames(1);
        Assert.Equal("0 0 200 50", PlaceOf(text));
        // The height follows from the new width, 10,000 / 100 = 100. A height asked for before the
        // width was settled would still be 50.
        Rect.Of(text)!.Width = 100;
        RunFrames(1);
        Assert.Equal("0 0 100 100", PlaceOf(text));
    }

    [Fact]
    public void What_fails_in_one_layout_stops_no_other()
    {
        m_box.Add<VerticalLayout>().ControlHeight = true;
        Box("bad", 0, 0, 10, 10, m_box).Add<Failing>();
        var row = Box("row", 0, 0, 10, 10, m_box);
        row.Add<LayoutElement>().PreferredHeight = 40;
        RunFrames(1);
        Assert.Equal("0 0 10 40", PlaceOf(row));
        // The number of messages is left open, since a layout may ask for sizes more than once in
        // a pass.
        Assert.All(TakeProblems(), static problem => Assert.Equal("Exception in Failing.GetSizes() <- broken", problem));
    }

    [Fact]
    public void A_pass_that_breaks_off_is_followed_by_others()
    {
        m_box.Add<VerticalLayout>().ControlHeight = true;
        var row = Box("row", 0, 0, 10, 10, m_box);
        row.Add<Failing>();
        // The exception of Failing is normally caught and logged. With a handler that throws as
        // well, it is the logging that breaks the pass off halfway, and the IOException reaches
        // the caller.
        EngineLog.Handler = new FullDisk();
        Assert.Throws<IOException>(Canvases.UpdateNow);
        EngineLog.Handler = Log;
        row.Add<LayoutElement>().PreferredHeight = 40;
        RunFrames(1);
        Assert.Equal("0 0 10 40", PlaceOf(row));
        // Failing is still on the row and goes on throwing, so the messages it caused are taken
        // out here.
        TakeProblems();
    }

    [Fact]
    public void A_grid_fills_its_cells_and_a_short_last_row_can_stand_in_the_middle()
    {
        var grid = m_box.Add<GridLayout>();
        (grid.CellSize, grid.Spacing, grid.Columns) = (new Vector2(100, 50), new Vector2(10), 2);
        var cells = Enumerable.Range(0, 3).Select(_ => Box("cell", 0, 0, 7, 7, m_box)).ToArray();
        RunFrames(1);
        Assert.Equal(["0 0 100 50", "110 0 100 50", "0 60 100 50"], cells.Select(PlaceOf));
        // The grid is 100 + 10 + 100 = 210 wide, so a single cell in the last row starts at (210 -
        // 100) / 2 = 55.
        grid.CentersLastRow = true;
        RunFrames(1);
        Assert.Equal("55 60 100 50", PlaceOf(cells[2]));
    }

    [Theory]
    [InlineData(2, 600, 300)]
    [InlineData(1, 400, 400)]
    public void A_picture_covers_its_parent_and_keeps_its_proportions(float ratio, float width, float height)
    {
        var picture = Box("picture", 0, 0, 100, 10, m_box);
        // The larger of the two fits wins, so no gap is left: at ratio 2 the height of 300 needs a
        // width of 600, while at ratio 1 the width of 400 needs a height of 400.
        picture.Add<AspectFitter>().Ratio = ratio;
        Assert.Equal(new Vector2(width, height), Rect.Of(picture)!.Size);
    }

    [Fact]
    public void Layouts_at_rest_cost_nothing()
    {
        m_box.Add<VerticalLayout>().ControlHeight = true;
        var text = Box("text", 0, 0, 200, 10, m_box).Add<Wrapping>();
        // The first frames do the real layout work; only what comes after them must be free.
        RunFrames(2);
        int asked = text.Asked;
        long before = GC.GetAllocatedBytesForCurrentThread();
        RunFrames(10);
        Assert.Equal((0, asked), (GC.GetAllocatedBytesForCurrentThread() - before, text.Asked));
    }

    static string PlaceOf(SceneObject o)
    {
        // Positions grow upwards, so the top is counted down from the parent's upper edge: with
        // that edge at 150 and the child's at 130 it is 20. Scale and rotation are not taken into
        // account.
        var (rect, corner) = (Rect.Of(o)!, Rect.Of(o.Parent)!.Area);
        var upperLeft = o.LocalPosition + new Vector3(rect.Area.X, rect.Area.Max.Y, 0);
        var place = new Vector2(upperLeft.X - corner.X, corner.Max.Y - upperLeft.Y);
        return FormattableString.Invariant($"{place.X:0.##} {place.Y:0.##} {rect.Width:0.##} {rect.Height:0.##}");
    }

    sealed class Failing : Component, ILayoutSizes
    {
        public LayoutSizes GetSizes(Axis axis) => throw new InvalidOperationException("broken");
    }

    sealed class FullDisk : ILogHandler
    {
        public void Write(LogType type, EngineObject? context, string text) => throw new IOException("full");

        public void WriteException(Exception exception, EngineObject? context) => throw new IOException("full");
    }

    /// <summary>Stands in for a text of 10,000 square units.</summary>
    sealed class Wrapping : Component, ILayoutSizes
    {
        /// <summary>
        /// Counts each question for either axis, which shows whether a layout at rest is worked out
        /// again.
        /// </summary>
        public int Asked { get; private set; }

        public LayoutSizes GetSizes(Axis axis)
        {
            Asked++;
            // The height is worked out from the width the rectangle has at this moment, so the
            // answer is right only if the horizontal axis was finished first.
            return axis == Axis.Horizontal ? new(0, 500) : new(0, 10_000 / Rect.Of(Owner)!.Width);
        }
    }
}
