using System.Globalization;
using Core.Texts;
using Engine.Objects;
using Engine.UI;
using Foundation;
using Foundation.Promises.Extensions;
using Foundation.Tweening;
using Foundation.UIComponents;

namespace Driver.Samples;

/// <summary>For the sample scene of lists: a thousand players, of whom only those that are seen have a row.</summary>
public sealed class Ranking : Component, ILazyScrollRectController
{
    const int Players = 1000;
    const int Me = 437;

    [Authored] LazyScrollRect m_list = null!;
    [Authored] PoolObject m_row = null!;

    public override void OnEnable()
    {
        m_list.SetController(this);
        m_list.Refresh();
    }

    [Callable]
    public void ShowMe()
    {
        m_list.PrecalculateTotalHeights();
        m_list.AnimateToPosition(m_list.GetItemPosition(Me, 0.5) - m_list.Viewport.Height / 2, 0.8f, JTEase.InOutCubic).Forget();
    }

    int ILazyScrollRectController.GetItemCount() => Players;

    double ILazyScrollRectController.GetItemHeight(int index, Rect container) => Rect.Of(m_row.Owner)!.Height;

    void ILazyScrollRectController.OnItemVisible(int index, out object? view, out Rect? viewTransform)
    {
        var row = PrefabPool.Rent(m_row);
        Write(row, "Place", (index + 1).ToString(CultureInfo.InvariantCulture));
        Write(row, "Title", index == Me ? "You" : $"Player {(index * 7919 + 13) % 10_000}");
        Write(row, "Score", NumberFormat.Grouped((Players - index) * 3));
        (view, viewTransform) = (row, Rect.Of(row.Owner));
    }

    void ILazyScrollRectController.OnItemInvisible(int index, object view) => PrefabPool.TryReturnInstance((PoolObject)view);

    void ILazyScrollRectController.OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex) { }

    static void Write(PoolObject row, string name, string text) => row.Owner.Find(name)!.Get<Text>()!.Value = text;
}
