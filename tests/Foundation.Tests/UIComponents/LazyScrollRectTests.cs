/*
 * Tests a scrolling list that asks its controller for row heights and views as they are needed.
 * The test class is that controller: m_heights is the data, m_pool holds views for reuse, and
 * m_shown records which row each lent view stands for. Tests change the data or the position, let
 * the list update, and compare Seen, which is worked out from the real transforms. Data must be
 * changed before the list is told, because the list reads it back through the controller.
 */
using System.Numerics;
using Engine.Objects;
using Engine.UI;
using Foundation.Tests.Tweening;
using Foundation.Tweening;
using Foundation.UIComponents;

namespace Foundation.Tests.UIComponents;

public sealed class LazyScrollRectTests : TweenTest, ILazyScrollRectController
{
    readonly LazyScrollRect m_list;
    /// <summary>
    /// Rows are 90 high but stand 100 apart, because the list leaves a gap of 10. Row i of an
    /// unchanged list therefore starts at 100 * i.
    /// </summary>
    readonly List<double> m_heights = [.. Enumerable.Repeat(90.0, 1000)];
    readonly Stack<Rect> m_pool = [];
    readonly Dictionary<Rect, int> m_shown = [];
    /// <summary>
    /// Counts height requests, to show that the list does not measure all its rows on a refresh.
    /// </summary>
    int m_measured;
    int m_made;

    public LazyScrollRectTests()
    {
        var canvas = new SceneObject("canvas").Add<Canvas>().Owner;
        var view = new SceneObject("view", canvas);
        view.Add<Rect>().Size = new Vector2(300, 500);
        // The view is inactive while the list is put together, so that the component becomes
        // active with its content and controller already set.
        view.SetActive(false);
        m_list = view.Add<LazyScrollRect>();
        m_list.Content = new SceneObject("content", view).Add<Rect>();
        m_list.SetController(this);
        view.SetActive(true);
    }

    /// <summary>Rows that a player sees at least a part of, with the distance of their upper ends from the view's.</summary>
    (int, float)[] Seen => [.. m_shown
        .Select(row =>
            (Index: row.Value,
                Top: 250 - row.Key.Height / 2 - Vector3.Transform(row.Key.Owner.Position, m_list.Owner.WorldToLocal).Y))
        .Where(row => row.Top < 500 && row.Top + m_heights[row.Index] > 0)
        .Order()];

    [Fact]
    public void A_thousand_rows_need_views_only_for_what_is_seen()
    {
        m_list.Orientation = ScrollOrientation.TopDown;
        m_list.Refresh();
        Assert.Equal([(0, 0), (1, 100), (2, 200), (3, 300), (4, 400)], Seen);
        Assert.InRange(m_measured, 10, 12);

        for (int i = 0; i < 200; i++)
        {
            m_list.Position += 37;
            RunFrames(1);
        }

        // 200 steps of 37 make 7400, which puts row 74 exactly at the upper edge.
        Assert.Equal(7400, m_list.Position);
        Assert.Equal([(74, 0), (75, 100), (76, 200), (77, 300), (78, 400)], Seen);
        // More than 70 rows have passed by, yet a handful of views was enough, because those that
        // leave are lent again.
        Assert.InRange(m_made, 6, 8);
        // Disabling the list must hand back all views it has borrowed.
        m_list.Enabled = false;
        Assert.Empty(m_shown);
    }

    /// <summary>
    /// No orientation is set, so this is the default. With 1000 rows, row 0 starts at 410 and its
    /// lower end meets the view's at 500. Two rows are shorter than the view and are aligned to the
    /// top instead.
    /// </summary>
    [Theory]
    [InlineData(1000, new int[] { 4, 3, 2, 1, 0 }, 10)]  // the last one first, at the lower end
    [InlineData(2, new int[] { 1, 0 }, 0)]               // a short list starts at the top
    public void Rows_can_be_stacked_from_below(int count, int[] rows, float top)
    {
        m_heights.RemoveRange(count, 1000 - count);
        m_list.Refresh();
        Assert.Equal(rows.Select((row, i) => (row, top + 100 * i)).Order(), Seen);
        // The direction is -1 for a row above the visible part, 1 for one below it and 0 for one
        // in view. Stacked from below, the last of 1000 rows lies far above.
        Assert.Equal(count > 5 ? -1 : 0, m_list.GetItemDirection(count - 1));
    }

    [Fact]
    public void Rows_that_come_go_and_grow_above_move_nothing_that_is_seen()
    {
        m_list.Orientation = ScrollOrientation.TopDown;
        m_list.Refresh();
        m_list.Position = 430;
        // Applies the new position at once, without waiting for a frame. Row 4 now starts at -30,
        // partly hidden.
        m_list.UpdateNow();
        var before = Seen;

        m_heights.Insert(1, 40);
        m_list.InsertItem(1);
        Assert.Equal(before.Select(static row => (row.Item1 + 1, row.Item2)), Seen);
        m_heights[2] = 200;
        m_list.SetItemHeight(2, 200);
        Assert.Equal(before.Select(static row => (row.Item1 + 1, row.Item2)), Seen);
        m_heights.RemoveAt(2);
        m_list.RemoveItemAt(2);
        Assert.Equal(before, Seen);
        // The insertion added 40 + 10, the growth 110, and the removal took 200 + 10, so the
        // position has followed from 430 to 380 to keep the picture still.
        Assert.Equal(430 - 50, m_list.Position);

        // The topmost visible row is removed, and the following ones stay in place.
        m_heights.RemoveAt(4);
        m_list.RemoveItemAt(4);
        // Row 3 moves into the gap from above, so the first entry is skipped on both sides. The
        // rest keep their places, with indices one lower.
        Assert.Equal(before.Skip(1).Select(static row => (row.Item1 - 1, row.Item2)), Seen.Skip(1));
    }

    [Fact]
    public void The_list_scrolls_to_any_row_by_itself()
    {
        m_list.Orientation = ScrollOrientation.TopDown;
        m_list.Refresh();
        // A position of -1 means that it is not known yet, since the rows before 900 have not been
        // measured. The direction can be told without it.
        Assert.Equal((-1, 1), (m_list.GetItemPosition(900, 0), m_list.GetItemDirection(900)));
        m_list.PrecalculateTotalHeights();
        m_list.AnimateToPosition(m_list.GetItemPosition(900, 0), 4 * Frame, JTEase.Linear).ContinueWith(() => Notes.Add("there"));
        RunFrames(2);
        // Row 900 starts at 90,000, and linear motion is halfway there after two of four frames.
        Assert.Equal(45_000, m_list.Position, 0.1);
        Assert.Equal(-1, m_list.GetItemDirection(0));
        RunFrames(3);
        Assert.Equal((900, 0), Seen[0]);
        Assert.Equal(0, m_list.GetItemDirection(900));
        Assert.Equal(["there"], Notes);
        m_list.AnimateToEndInstant();
        // The content is 1000 * 100 - 10 = 99,990 high, so the end position is 99,490 and row 999
        // starts at 410.
        Assert.Equal((999, 410), Seen[^1]);
        Assert.Throws<IndexOutOfRangeException>(() => m_list.GetItemPosition(1000, 0));
    }

    [Fact]
    public void A_controller_that_fails_costs_one_row()
    {
        m_list.Orientation = ScrollOrientation.TopDown;
        // NaN marks a row whose view request throws. Its height is still reported as 90, so the
        // rows after it keep their places.
        m_heights[2] = double.NaN;
        m_list.Refresh();
        Assert.Equal([0, 1, 3, 4], Seen.Select(static row => row.Item1));
        Assert.Equal(2, TakeProblems().Length);
    }

    int ILazyScrollRectController.GetItemCount() => m_heights.Count;

    double ILazyScrollRectController.GetItemHeight(int index, Rect container)
    {
        m_measured++;
        return double.IsNaN(m_heights[index]) ? 90 : m_heights[index];
    }

    void ILazyScrollRectController.OnItemVisible(int index, out object? view, out Rect? viewTransform)
    {
        view = viewTransform = null;
        if (double.IsNaN(m_heights[index])) throw new InvalidOperationException("no");
        if (!m_pool.TryPop(out var rect))
        {
            rect = new SceneObject("row").Add<Rect>();
            m_made++;
        }

        // Needed for reused views too, as they still have the size of their former row.
        rect.Size = new Vector2(300, (float)m_heights[index]);
        // Add throws on a key that is already present, so lending one view for two rows at once
        // would be noticed.
        m_shown.Add(rect, index);
        view = viewTransform = rect;
    }

    void ILazyScrollRectController.OnItemInvisible(int index, object view)
    {
        // The list must return a view under the index it was last told for it, including changes
        // after insertions and removals.
        Assert.True(m_shown.Remove((Rect)view, out int shown) && shown == index);
        m_pool.Push((Rect)view);
    }

    /// <summary>
    /// Keeps the record in step when rows before this one come or go; without it Seen and the check
    /// on return would use old indices.
    /// </summary>
    void ILazyScrollRectController.OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex) =>
        m_shown[(Rect)view] = newIndex;
}
