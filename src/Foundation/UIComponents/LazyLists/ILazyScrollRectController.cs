using Engine.UI;

namespace Foundation.UIComponents;

/// <summary>
/// The data source of a <see cref="LazyScrollRect"/>: describes its rows and supplies views for the visible ones.
/// </summary>
public interface ILazyScrollRectController
{
    int GetItemCount();

    /// <summary>Asked once a row, when the list comes near it.</summary>
    double GetItemHeight(int index, Rect container);

    /// <summary>Gives a view for a row, most likely from a pool. The list puts it in its place.</summary>
    void OnItemVisible(int index, out object? view, out Rect? viewTransform);

    /// <summary>Takes the view back.</summary>
    void OnItemInvisible(int index, object view);

    /// <summary>A row was added or removed before the one that the view shows.</summary>
    void OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex);
}
