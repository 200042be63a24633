using System.Numerics;
using Engine.Input;
using Engine.UI;
using Engine.UI.Layout;
using Engine.UI.Widgets;

namespace Engine.Tests.UI.Widgets;

/// <summary>A viewport 400 high onto a list 1000 high, scrolled to its top.</summary>
public sealed class ScrollViewTests : UiTest
{
    readonly ScrollView m_view;
    readonly Rect m_content;

    public ScrollViewTests()
    {
        var o = Patch("view", 0, 0, 300, 400);
        m_content = Rect.Of(Box("content", 0, 0, 300, 1000, o))!;
        (m_content.AnchorMin, m_content.AnchorMax, m_content.Pivot) = (new Vector2(0, 1), Vector2.One, new Vector2(0.5f, 1));
        (m_content.AnchoredPosition, m_content.SizeDelta) = (Vector2.Zero, new Vector2(0, 1000));
        m_view = o.Add<ScrollView>();
        m_view.Content = m_content;
    }

    [Fact]
    public void The_content_follows_the_finger_then_runs_on_and_rests()
    {
        Press(100, 100);
        for (float y = 110; y <= 300; y += 10) MoveTo(100, y);
        float released = m_content.AnchoredPosition.Y;
        Assert.Equal(190, released, 0.01f); // the drag threshold doesn't count
        Release(100, 300);
        RunFrames(10);
        Assert.True(m_content.AnchoredPosition.Y > released + 50);
        RunFrames(600);
        Assert.Equal(Vector2.Zero, m_view.Velocity);
    }

    [Fact]
    public void A_swipe_within_one_frame_moves_the_content_as_far_as_a_slow_one()
    {
        Press(100, 100);
        MoveTo(100, 300);
        Assert.Equal(190, m_content.AnchoredPosition.Y, 0.01f);
        Release(100, 300);
    }

    [Theory]
    [InlineData(500, 0)]
    [InlineData(50, 1)]
    public void A_touch_stops_a_running_list_and_only_clicks_what_hardly_moved(float speed, int clicks)
    {
        int clicked = 0;
        var button = Patch("button", 0, 0, 300, 1000, m_content.Owner).Add<Button>();
        button.Clicked.Add(() => clicked++);
        m_view.Velocity = new Vector2(0, speed);
        RunFrames(2);
        Press(100, 100);
        float position = m_content.AnchoredPosition.Y;
        RunFrames(5);
        Release(100, 100);
        Assert.Equal((position, clicks), (m_content.AnchoredPosition.Y, clicked));
    }

    [Theory]
    [InlineData(ScrollLimit.Elastic, -68.39f)]
    [InlineData(ScrollLimit.Clamped, 0)]
    [InlineData(ScrollLimit.None, -150)]
    public void At_its_end_the_list_gives_way_as_wanted(ScrollLimit limit, float pulled)
    {
        m_view.Limit = limit;
        Press(100, 350);
        MoveTo(100, 340);
        MoveTo(100, 190);
        Assert.Equal(pulled, m_content.AnchoredPosition.Y, 0.01f);
        RunFrames(100);
        Release(100, 190);
        RunFrames(60);
        Assert.Equal(limit == ScrollLimit.None ? -150 : 0, m_content.AnchoredPosition.Y, 0.01f);
    }

    [Fact]
    public void A_list_at_its_end_stays_there_when_the_window_grows()
    {
        m_view.VerticalPosition = 0;
        RunFrames(2);
        Rect.Of(m_view.Owner)!.SizeDelta = new Vector2(300, 700);
        RunFrames(1);
        Assert.Equal(300, m_content.AnchoredPosition.Y, 0.01f);
    }

    [Fact]
    public void The_position_can_be_read_set_and_heard_of()
    {
        var heard = new List<float>();
        m_view.Changed.Add(p => heard.Add(p.Y));
        RunFrames(2);
        m_view.VerticalPosition = 0.5f;
        RunFrames(2);
        m_view.VerticalPosition = 0;
        Assert.Equal(600, m_content.AnchoredPosition.Y, 0.01f);
        RunFrames(2);
        Assert.Equal([1, 0.5f, 0], heard);
    }

    [Theory]
    [InlineData(1, 0)]
    [InlineData(0, 0)]
    public void Content_that_fits_rests_at_its_pivot(float pivot, float rest)
    {
        (m_content.AnchorMin, m_content.AnchorMax) = (new Vector2(0, pivot), new Vector2(1, pivot));
        m_content.Pivot = new Vector2(0.5f, pivot);
        (m_content.SizeDelta, m_content.AnchoredPosition) = (new Vector2(0, 100), new Vector2(0, 30));
        RunFrames(120);
        Assert.Equal(rest, m_content.AnchoredPosition.Y, 0.01f);
    }

    [Fact]
    public void A_row_that_was_just_added_can_be_scrolled_to()
    {
        m_content.Owner.Add<VerticalLayout>();
        m_content.Owner.Add<SizeFitter>().Vertical = FitMode.Preferred;
        var rows = Enumerable.Range(0, 20).Select(i => Rect.Of(Box("row" + i, 0, 0, 300, 100, m_content.Owner))!).ToArray();
        m_view.ScrollTo(rows[9]);
        Assert.Equal(600, m_content.AnchoredPosition.Y, 0.01f);
        m_view.ScrollTo(rows[7]);
        Assert.Equal(600, m_content.AnchoredPosition.Y, 0.01f);
        m_view.ScrollTo(rows[2]);
        Assert.Equal(200, m_content.AnchoredPosition.Y, 0.01f);
    }

    [Theory]
    [InlineData(BarDirection.BottomToTop)]
    [InlineData(BarDirection.TopToBottom)]
    public void The_wheel_and_the_scrollbar_move_the_list(BarDirection direction)
    {
        var track = Patch("track", 310, 0, 20, 400);
        var bar = track.Add<Scrollbar>();
        bar.Handle = Rect.Of(Box("handle", 0, 0, 20, 20, track))!;
        (bar.Handle.SizeDelta, bar.Handle.AnchoredPosition) = (Vector2.Zero, Vector2.Zero);
        bar.Direction = direction;
        m_view.Enabled = false;
        m_view.VerticalBar = bar;
        m_view.Enabled = true;

        Play(InputKind.PointerMoved, 100, 100);
        PlayerInput.Report(new InputEvent(InputKind.Wheel, Position: new Vector2(0, -2)));
        RunFrames(120);
        Assert.Equal(240, m_content.AnchoredPosition.Y, 0.01f);
        Assert.Equal(0.4f, bar.Size);
        Assert.Equal(144, bar.Handle.WorldCenter.Y - 80, 0.01f);

        Tap(320, 0);
        Assert.Equal(600, m_content.AnchoredPosition.Y, 0.01f);

        foreach (var (height, needsBar) in new[] { (400, false), (500, true) })
        {
            m_content.Height = height;
            RunFrames(2);
            Assert.Equal(needsBar, track.ActiveSelf);
        }
    }

    [Fact]
    public void A_list_at_rest_costs_no_memory()
    {
        RunFrames(3);
        Assert.Equal(0, Allocations.Of(() => RunFrames(10)));
    }
}
