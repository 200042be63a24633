using System.Globalization;
using System.Numerics;
using Engine.UI;

namespace Foundation.UIComponents;

/// <summary>Numbered rows, to try a <see cref="RecyclingScrollView"/> out and to see how a controller is written.</summary>
public sealed class RecyclingScrollViewTestController : Component, IRecyclingScrollViewController
{
    [Authored] public RecyclingScrollView RecyclingScrollView { get; set; } = null!;

    /// <summary>A row: its first text shows the number.</summary>
    [Authored] public PoolObject Prefab { get; set; } = null!;

    [Authored] public int ItemCount { get; set; } = 100;

    [Authored] public bool IsFixedHeight { get; set; } = true;

    [Authored] public float FixedHeight { get; set; } = 80;

    /// <summary>How many times higher or lower than <see cref="FixedHeight"/> a row can be, where they differ.</summary>
    [Authored] public float DynamicHeightVariation { get; set; } = 1.5f;

    public override void OnStart() => Refresh();

    [Callable]
    public void Refresh()
    {
        RecyclingScrollView.SetController(this);
        RecyclingScrollView.Refresh();
    }

    [Callable]
    public void ScrollToIndex(int index) =>
        RecyclingScrollView.NormalizedPosition = RecyclingScrollView.GetNormalizedPositionToCenterIndex(index);

    int IRecyclingScrollViewController.GetItemCount() => ItemCount;

    bool IRecyclingScrollViewController.GetIsFixedHeight() => IsFixedHeight;

    float IRecyclingScrollViewController.GetFixedHeight() => FixedHeight;

    void IRecyclingScrollViewController.GetDynamicHeights(Span<float> sizes)
    {
        foreach (ref float size in sizes)
            size = FixedHeight * float.Lerp(1 / DynamicHeightVariation, DynamicHeightVariation, Random.Shared.NextSingle());
    }

    void IRecyclingScrollViewController.OnItemVisible(int index, out object? view, out Rect? viewTransform)
    {
        var row = PrefabPool.Rent(Prefab);
        var rect = Rect.Of(row.Owner)!;
        float height = RecyclingScrollView.GetHeight(index);
        Log.Message($"Setting height {height} for index {index}");
        rect.SizeDelta = new Vector2(rect.SizeDelta.X, height);
        row.Owner.GetBelow<Text>()!.Value = index.ToString(CultureInfo.InvariantCulture);
        (view, viewTransform) = (row, rect);
    }

    void IRecyclingScrollViewController.OnItemInvisible(int index, object view) => PrefabPool.TryReturnInstance((PoolObject)view);
}
