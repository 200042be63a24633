using Engine.UI;

namespace Foundation.UIComponents;

/// <summary>
/// The data source of a <see cref="RecyclingScrollView"/>: describes its rows and supplies views for the visible ones.
/// </summary>
public interface IRecyclingScrollViewController
{
    int GetItemCount();

    /// <summary>All rows are equally high, and only <see cref="GetFixedHeight"/> is asked.</summary>
    bool GetIsFixedHeight();

    float GetFixedHeight();

    /// <param name="sizes">To be filled with the height of every row.</param>
    void GetDynamicHeights(Span<float> sizes);

    /// <inheritdoc cref="ILazyScrollRectController.OnItemVisible"/>
    void OnItemVisible(int index, out object? view, out Rect? viewTransform);

    /// <inheritdoc cref="ILazyScrollRectController.OnItemInvisible"/>
    void OnItemInvisible(int index, object view);
}
