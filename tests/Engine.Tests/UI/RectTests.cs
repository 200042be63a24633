using System.Numerics;
using Engine.Objects;
using Engine.UI;

namespace Engine.Tests.UI;

public sealed class RectTests : EngineTest
{
    readonly Rect m_parent;

    public RectTests()
    {
        m_parent = new SceneObject("parent").Add<Rect>();
        m_parent.Size = new Vector2(400, 200);
    }

    [Theory]
    [InlineData(0.5f, 0.5f, 0.5f, 0.5f, 10, 20, 100, 50, -40, -5, 60, 45)]  // in the middle
    [InlineData(1, 1, 1, 1, -10, -20, 100, 50, 140, 55, 240, 105)]          // at the upper right, by the middle pivot
    [InlineData(0, 0, 1, 1, 0, 0, 0, 0, -200, -100, 200, 100)]              // filling
    [InlineData(0, 1, 1, 1, 0, -30, -40, 60, -180, 40, 180, 100)]           // along the top
    public void Anchors_position_and_size_place_the_rectangle_at_once(
        float minX, float minY, float maxX, float maxY, float x, float y, float width, float height,
        float left, float bottom, float right, float top)
    {
        var rect = AddChild();
        (rect.AnchorMin, rect.AnchorMax) = (new Vector2(minX, minY), new Vector2(maxX, maxY));
        (rect.AnchoredPosition, rect.SizeDelta) = (new Vector2(x, y), new Vector2(width, height));

        AssertCorners(rect, left, bottom, right, top);
    }

    [Fact]
    public void A_changed_size_places_everything_below_in_the_same_call()
    {
        var child = AddChild();
        (child.AnchorMin, child.AnchorMax, child.SizeDelta) = (Vector2.Zero, Vector2.One, new Vector2(-20));
        var grandchild = new SceneObject("grandchild", child.Owner).Add<Rect>();
        (grandchild.AnchorMin, grandchild.AnchorMax) = (new Vector2(1), new Vector2(1));
        var listener = child.Owner.Add<Listener>();

        m_parent.Size = new Vector2(600, 300);

        Assert.Equal(new Vector2(580, 280), child.Size);
        Assert.Equal(new Vector3(290, 140, 0), grandchild.Owner.Position);
        Assert.Equal(1, listener.Calls);
    }

    [Fact]
    public void A_written_position_moves_the_anchored_one()
    {
        var rect = AddChild();
        rect.AnchorMin = rect.AnchorMax = Vector2.One;

        rect.Owner.Position = new Vector3(150, 50, 3);

        Assert.Equal(new Vector2(-50, -50), rect.AnchoredPosition);
        Assert.Equal(new Vector3(150, 50, 3), rect.Owner.LocalPosition);
    }

    [Fact]
    public void Another_parent_keeps_either_the_world_place_or_the_anchored_position()
    {
        var other = new SceneObject("other").Add<Rect>();
        other.Owner.Position = new Vector3(1000, 0, 0);
        var kept = AddChild();
        var carried = AddChild();
        kept.AnchoredPosition = carried.AnchoredPosition = new Vector2(30, 40);

        kept.Owner.SetParent(other.Owner);
        carried.Owner.SetParent(other.Owner, keepWorldPlace: false);

        Assert.Equal(new Vector3(30, 40, 0), kept.Owner.Position);
        Assert.Equal(new Vector2(-970, 40), kept.AnchoredPosition);
        Assert.Equal(new Vector3(1030, 40, 0), carried.Owner.Position);
        Assert.Equal(new Vector2(30, 40), carried.AnchoredPosition);
    }

    [Theory]
    [InlineData(Edge.Left, -190, -25, -130, 25)]
    [InlineData(Edge.Right, 130, -25, 190, 25)]
    [InlineData(Edge.Top, -50, 30, 50, 90)]
    [InlineData(Edge.Bottom, -50, -90, 50, -30)]
    public void An_inset_hangs_the_rectangle_on_an_edge(Edge edge, float left, float bottom, float right, float top)
    {
        var rect = AddChild();
        rect.Size = new Vector2(100, 50);

        rect.SetInset(edge, 10, 60);

        AssertCorners(rect, left, bottom, right, top);
    }

    internal static void AssertCorners(Rect rect, float left, float bottom, float right, float top)
    {
        var corners = new Vector3[4];
        rect.GetWorldCorners(corners);
        Vector3[] expected = [new(left, bottom, 0), new(left, top, 0), new(right, top, 0), new(right, bottom, 0)];
        for (int i = 0; i < 4; i++)
            Assert.True(Vector3.Distance(expected[i], corners[i]) < 0.01f, $"corner {i}: {corners[i]} instead of {expected[i]}");
    }

    Rect AddChild() => new SceneObject("child", m_parent.Owner).Add<Rect>();

    sealed class Listener : Component, IRectChanged
    {
        public int Calls { get; private set; }

        public void OnRectChanged() => Calls++;
    }
}
