/*
 * Checks that a scroll view can bring a distant row to its centre, with rows of equal or of
 * varying height. The test class is the controller: it answers whether heights are fixed, supplies
 * them, and creates and destroys the row views. The animation is started without being awaited,
 * and RunFrames carries it out.
 */
using System.Numerics;
using Engine.Objects;
using Engine.UI;
using Foundation.Tests.Tweening;
using Foundation.Tweening;
using Foundation.UIComponents;

namespace Foundation.Tests.UIComponents;

public sealed class RecyclingScrollViewTests : TweenTest, IRecyclingScrollViewController
{
    bool m_isFixedHeight;

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Any_row_can_be_brought_to_the_middle(bool isFixedHeight)
    {
        m_isFixedHeight = isFixedHeight;
        var view = new SceneObject("view", new SceneObject("canvas").Add<Canvas>().Owner);
        view.Add<Rect>().Size = new Vector2(300, 500);
        var list = view.Add<RecyclingScrollView>();
        list.Content = new SceneObject("content", view).Add<Rect>();
        list.SetController(this);
        list.Refresh();
        // Row 700 is far below the view, where the normalized distance reads 1.
        Assert.Equal((true, 1), (list.IsFullyVisible(1), list.GetNormalizedDistanceToCenterIndex(700)));

        list.AnimateToCenterIndex(700, 4 * Frame, JTEase.InOutQuad).Forget();
        // One frame more than the animation takes.
        RunFrames(5);
        Assert.Equal(0, list.GetDistanceToCenterIndex(700), 0.1);
        // 0.5 stands for the exact middle, where the plain distance is 0.
        Assert.Equal(0.5, list.GetNormalizedDistanceToCenterIndex(700), 0.001);
        Assert.Equal((true, false), (list.IsFullyVisible(700), list.IsFullyVisible(1)));
    }

    int IRecyclingScrollViewController.GetItemCount() => 1000;

    bool IRecyclingScrollViewController.GetIsFixedHeight() => m_isFixedHeight;

    float IRecyclingScrollViewController.GetFixedHeight() => 80;

    void IRecyclingScrollViewController.GetDynamicHeights(Span<float> sizes)
    {
        // Heights run from 50 to 149 and repeat, so a position computed from one common height
        // would miss the centre.
        for (int i = 0; i < sizes.Length; i++) sizes[i] = 50 + i % 100;
    }

    void IRecyclingScrollViewController.OnItemVisible(int index, out object? view, out Rect? viewTransform) =>
        view = viewTransform = new SceneObject($"{index}").Add<Rect>();

    /// <summary>
    /// Views are destroyed rather than pooled, so each appearance of a row gets a new object.
    /// </summary>
    void IRecyclingScrollViewController.OnItemInvisible(int index, object view) => ((Rect)view).Owner.Destroy();
}
