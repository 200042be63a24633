using System.Numerics;
using Engine.UI;
using Foundation.FlexLayouts;
using Foundation.Tests.Tweening;

namespace Toolbox.Tests.FlexLayouts;

public sealed class FlexLayoutTests : TweenTest
{
    readonly FlexLayout m_box;

    public FlexLayoutTests() => m_box = AddLayout(null, 500, 200);

    [Theory]
    [InlineData(JustifyContent.FlexStart, 0, 100, 200)]
    [InlineData(JustifyContent.FlexEnd, 200, 300, 400)]
    [InlineData(JustifyContent.Center, 100, 200, 300)]
    [InlineData(JustifyContent.SpaceBetween, 0, 200, 400)]
    [InlineData(JustifyContent.SpaceAround, 33.3f, 200, 366.7f)]
    [InlineData(JustifyContent.SpaceEvenly, 50, 200, 350)]
    public void Free_space_goes_where_it_is_wanted(JustifyContent justify, float first, float second, float third)
    {
        for (int i = 0; i < 3; i++) AddItem(100).Grow = 0;
        m_box.JustifyContent = justify;
        Assert.Equal([(first, 100), (second, 100), (third, 100)], Arranged());

        m_box.Direction = FlexDirection.Column;
        m_box.Owner.Get<Rect>()!.Size = new Vector2(200, 500);
        foreach (var child in m_box.Owner.Children) (child.Get<FlexLayout>()!.Width, child.Get<FlexLayout>()!.Height) = (0, 100);
        Assert.Equal([(first, 100), (second, 100), (third, 100)], Arranged());
    }

    [Theory]
    [InlineData(500, new float[] { 100, 100, 100 }, 0, new float[] { 166.7f, 166.7f, 166.7f })]
    [InlineData(500, new float[] { 100, 100, 100 }, 120, new float[] { 120, 190, 190 })]      // the others take what one can't
    [InlineData(300, new float[] { 200, 200, 200 }, 0, new float[] { 125, 125, 50 })]         // the last one gives up twice as much
    public void Items_share_what_is_free_or_missing(float room, float[] widths, float firstLimit, float[] expected)
    {
        m_box.Owner.Get<Rect>()!.Size = new Vector2(room, 200);
        foreach (float width in widths) AddItem(width);
        m_box.Owner.Children[0].Get<FlexLayout>()!.MaxWidth = firstLimit;
        m_box.Owner.Children[2].Get<FlexLayout>()!.Shrink = 2;
        Assert.Equal(expected, Arranged().Select(static item => item.Item2));
    }

    [Theory]
    [InlineData(AlignItems.Stretch, 20, 165)]
    [InlineData(AlignItems.FlexStart, 20, 50)]
    [InlineData(AlignItems.FlexEnd, 135, 50)]
    [InlineData(AlignItems.Center, 80, 50)]
    public void Items_stand_across_the_line_as_told(AlignItems align, float top, float height)
    {
        m_box.AlignItems = align;
        m_box.Padding = new Edges(0, 10, 0, 0);
        var item = AddItem(100);
        (item.Height, item.Margin) = (50, new Edges(0, 10, 0, new Length(7.5f, LengthType.Percent)));
        m_box.ForceUpdateLayout();
        var rect = Rect.Of(item.Owner)!;
        Assert.Equal((top, height), (-rect.AnchoredPosition.Y, rect.Height));
    }

    [Fact]
    public void A_box_can_be_as_large_as_what_it_holds()
    {
        (m_box.FitContentHorizontal, m_box.FitContentVertical, m_box.Spacing, m_box.Padding) = (true, true, 10, (Length)5);
        var inner = AddLayout(m_box.Owner, 1, 1);
        (inner.FitContentHorizontal, inner.FitContentVertical) = (true, true);
        AddItem(70, inner).Height = 40;
        AddItem(30).Height = 60;
        RunFrames(1);
        Assert.Equal(new Vector2(70 + 10 + 30 + 10, 70), Rect.Of(m_box.Owner)!.Size);
        var item = inner.GetChildren()[0];
        item.Width = 100;
        RunFrames(1);
        Assert.Equal((m_box, 120), (item.GetRoot(), Rect.Of(m_box.Owner)!.Width));
        item.MarkLayoutDirty();
        RunFrames(1);
        Assert.Equal(150, Rect.Of(m_box.Owner)!.Width);
        inner.Owner.SetActive(false);
        RunFrames(1);
        Assert.Equal(40, Rect.Of(m_box.Owner)!.Width);
    }

    /// <summary>Where the items begin along the line, and how long they are.</summary>
    (float, float)[] Arranged()
    {
        m_box.ForceUpdateLayout();
        bool isRow = m_box.Direction == FlexDirection.Row;
        return [.. m_box.Owner.Children.ToArray().Select(static o => Rect.Of(o)!).Select(r =>
            (MathF.Round(isRow ? r.AnchoredPosition.X : -r.AnchoredPosition.Y, 1), MathF.Round(isRow ? r.Width : r.Height, 1)))];
    }

    FlexLayout AddItem(float width, FlexLayout? parent = null)
    {
        var item = AddLayout((parent != null ? parent : m_box).Owner, 1, 1);
        item.Width = width;
        return item;
    }

    static FlexLayout AddLayout(SceneObject? parent, float width, float height)
    {
        var o = new SceneObject("box", parent);
        o.Add<Rect>().Size = new Vector2(width, height);
        return o.Add<FlexLayout>();
    }
}
