using Engine.UI;
using Foundation.Tweening;

namespace Foundation.UIComponents;

/// <summary>A list from the top down whose rows are all measured at once, so that any of them can be brought to the middle.</summary>
public sealed class RecyclingScrollView : LazyScrollRect
{
    public void SetController(IRecyclingScrollViewController controller)
    {
        Orientation = ScrollOrientation.TopDown;
        SetController(new KnownHeights(controller));
    }

    /// <inheritdoc cref="LazyScrollRect.Refresh"/>
    public new void Refresh()
    {
        base.Refresh();
        PrecalculateTotalHeights();
    }

    public bool IsFullyVisible(int index) => IsItemVisible(index) && GetItemDirection(index) == 0;

    /// <summary>How far the list has to go to show a row in its middle.</summary>
    public double GetDistanceToCenterIndex(int index) => GetItemPosition(index, 0.5) - Viewport.Height / 2 - Position;

    /// <summary>Where the middle of a row stands in the viewport: 0 at the top, 1 at the bottom; -1 and 1 for all beyond.</summary>
    public double GetNormalizedDistanceToCenterIndex(int index) =>
        Math.Clamp(GetDistanceToCenterIndex(index) / Viewport.Height + 0.5, -1, 1);

    public Promise AnimateToCenterIndex(int index, float duration, JTEase ease) =>
        AnimateToPosition(Position + GetDistanceToCenterIndex(index), duration, ease);

    sealed class KnownHeights(IRecyclingScrollViewController controller) : ILazyScrollRectController
    {
        float[] m_heights = [];

        public int GetItemCount()
        {
            m_heights = new float[controller.GetItemCount()];
            if (controller.GetIsFixedHeight()) Array.Fill(m_heights, controller.GetFixedHeight());
            else controller.GetDynamicHeights(m_heights);
            return m_heights.Length;
        }

        public double GetItemHeight(int index, Rect container) => m_heights[index];

        public void OnItemVisible(int index, out object? view, out Rect? viewTransform) =>
            controller.OnItemVisible(index, out view, out viewTransform);

        public void OnItemInvisible(int index, object view) => controller.OnItemInvisible(index, view);

        public void OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex) { }
    }
}
