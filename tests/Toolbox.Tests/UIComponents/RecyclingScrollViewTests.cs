/*
 * Drives a RecyclingScrollView of 1000 rows, with the test class itself as its controller. The
 * list asks for counts and heights and reports rows that come into view or leave it; the callbacks
 * create or destroy a Rect for each and keep m_shown in step. The tests then scroll by tween, by
 * position and by velocity, and compare the list's answers with the rows in m_shown.
 */
using System.Numerics;
using Engine.Input;
using Engine.UI;
using Foundation.Tests.Tweening;
using Foundation.Tweening;
using Foundation.UIComponents;

namespace Toolbox.Tests.UIComponents;

public sealed class RecyclingScrollViewTests : TweenTest, IRecyclingScrollViewController
{
    readonly RecyclingScrollView m_list;
    readonly Dictionary<int, Rect> m_shown = [];
    /// <summary>
    /// Read through GetIsFixedHeight, so a test has to set it before Refresh.
    /// </summary>
    bool m_isFixedHeight = true;

    public RecyclingScrollViewTests()
    {
        var view = new SceneObject("view", new SceneObject("canvas").Add<Canvas>().Owner);
        m_list = view.Add<RecyclingScrollView>();
        (m_list.ViewportRect, m_list.ContentRect) = (view.Add<Rect>(), new SceneObject("content", view).Add<Rect>());
        m_list.ViewportRect.Size = new Vector2(300, 500);
        m_list.SetController(this);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Any_row_can_be_brought_to_the_middle(bool isFixedHeight)
    {
        m_isFixedHeight = isFixedHeight;
        m_list.Refresh();
        // The normalized distance is 0.5 for a row in the middle, as asserted further down; row
        // 700, still far below, gives 1.
        Assert.Equal((true, 1), (m_list.IsFullyVisible(1), m_list.GetNormalizedDistanceToCenterIndex(700)));

        m_list.AnimateToCenterIndex(700, 4 * Frame, JTEase.InOutQuad).Forget();
        // One frame more than the tween lasts, so that it has ended when the position is checked.
        RunFrames(5);
        Assert.Equal(0, m_list.GetDistanceToCenterIndex(700), 0.1);
        Assert.Equal(0.5, m_list.GetNormalizedDistanceToCenterIndex(700), 0.001);
        Assert.Equal((true, -1), (m_list.IsFullyVisible(700), m_list.GetDirection(1)));
        // Of the 1000 rows just a handful may have a view at a time, even after a long jump.
        Assert.InRange(m_shown.Count, 4, 8);
        Assert.Throws<IndexOutOfRangeException>(() => m_list.GetNormalizedPositionToCenterIndex(1000));

        // Disabling the list must hand back each row through OnItemInvisible, or m_shown would
        // keep entries.
        m_list.Enabled = false;
        Assert.Empty(m_shown);
    }

    [Fact]
    public void Far_down_the_list_the_numbers_stay_small()
    {
        m_list.Refresh();
        Assert.Equal(-350, m_shown[3].Owner.LocalPosition.Y);
        m_list.Position = 4999;
        RunFrames(1);
        float before = m_shown[57].Owner.Position.Y;
        m_list.Position = 5000;
        RunFrames(1);
        // At 5000 the content stands at 0, yet the row has moved by just the one unit scrolled, so
        // nothing jumps on screen.
        Assert.Equal((0, 1), (m_list.ContentRect.AnchoredPosition.Y, m_shown[57].Owner.Position.Y - before));
    }

    [Fact]
    public void A_list_runs_on_after_the_finger_and_stops_at_a_touch()
    {
        PlayerInput.Connect();
        var positions = new List<double>();
        m_list.OnNormalizedPositionChanged += positions.Add;
        m_list.Refresh();
        m_list.Velocity = 1000;
        RunFrames(32);
        Assert.Equal(1000 * 0.135, m_list.Velocity, 1);
        // 32 frames give 32 notifications, one a frame, and the last one matches the current
        // position.
        Assert.Equal((33, m_list.NormalizedPosition), (positions.Count + 1, positions[^1]));
        PlayerInput.Report(new InputEvent(InputKind.TouchBegan));
        RunFrames(1);
        Assert.Equal(0, m_list.Velocity);
    }

    int IRecyclingScrollViewController.GetItemCount() => 1000;

    bool IRecyclingScrollViewController.GetIsFixedHeight() => m_isFixedHeight;

    float IRecyclingScrollViewController.GetFixedHeight() => 80;

    void IRecyclingScrollViewController.GetDynamicHeights(Span<float> sizes)
    {
        // Heights run from 50 to 149 and start over: row 699 is 149 high and row 700 only 50, so a
        // position guessed from an average height would miss.
        for (int i = 0; i < sizes.Length; i++) sizes[i] = 50 + i % 100;
    }

    /// <summary>
    /// View and transform are the same Rect, which the cast in OnItemInvisible relies on.
    /// </summary>
    void IRecyclingScrollViewController.OnItemVisible(int index, out object? view, out Rect? viewTransform) =>
        view = viewTransform = m_shown[index] = new SceneObject($"{index}").Add<Rect>();

    void IRecyclingScrollViewController.OnItemInvisible(int index, object view)
    {
        m_shown.Remove(index);
        ((Rect)view).Owner.Destroy();
    }
}
