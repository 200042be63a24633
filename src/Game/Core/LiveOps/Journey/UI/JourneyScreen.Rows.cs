using System.Numerics;
using Engine.UI;
using Foundation.UIComponents;

namespace Core.LiveOps.Journey;

/// <summary>Supplies the list's rows: one for each rung, and the cap above them.</summary>
public sealed partial class JourneyScreen : ILazyScrollRectController
{
    /// <summary>The rungs that are in view, by their index.</summary>
    readonly Dictionary<int, JourneyRow> m_realizedRows = [];

    [Authored] PrefabPool m_regularRowPool = null!;
    [Authored] PrefabPool m_metaRowPool = null!;
    [Authored] PrefabPool m_capRowPool = null!;

    public int GetItemCount() => m_entries.Count == 0 ? 0 : m_entries.Count + 1;

    public double GetItemHeight(int index, Rect container) => PoolFor(index).Template.Get<Rect>()!.SizeDelta.Y;

    public void OnItemVisible(int index, out object? view, out Rect? viewTransform)
    {
        var rented = PoolFor(index).Rent();
        var rect = rented.Get<Rect>()!;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0.5f, 0);
        rented.Owner.LocalScale = Vector3.One;
        (view, viewTransform) = (rented, rect);
        if (index < m_entries.Count && rented.Owner.TryGet(out JourneyRow? row)) Realize(index, row);
    }

    public void OnItemInvisible(int index, object view)
    {
        if (m_realizedRows.Remove(index, out var row) && row is JourneyMetaRow postcard) postcard.UseClicked -= OnRowUseClicked;
        PrefabPool.TryReturnInstance(view as PoolObject);
    }

    public void OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex) { }

    void WarnIfAutoReturns(PrefabPool pool)
    {
        if (pool.Template.AutoReturnAfterMs < 0) return;
        Log.Error($"{JourneyService.LogTag} Pool '{pool.Owner.Name}' template has AutoReturnAfterMs >= 0; rows will vanish while "
            + "scrolled into view. Set the template's AutoReturnAfterMs to -1.", this);
    }

    PrefabPool PoolFor(int index) =>
        index >= m_entries.Count ? m_capRowPool : m_entries[index].IsMeta ? m_metaRowPool : m_regularRowPool;

    void Realize(int index, JourneyRow row)
    {
        m_realizedRows[index] = row;
        if (!m_bar.GeometryOf(index).IsValid) m_bar.SetGeometry(m_entries[index].Kind, row.Measure());
        row.Bind(m_entries[index]);
        if (row is JourneyMetaRow postcard) postcard.UseClicked += OnRowUseClicked;

        // A row's span depends on the kind above it, which may just have been measured.
        foreach (var (i, each) in m_realizedRows) each.ProgressFill.SetSpans(m_bar.CentreOffsetFor(i), m_bar.TotalSpanFor(i));
        PushFillsToRealizedRows();
    }

    void RebindRealizedRow(int index)
    {
        if (m_realizedRows.TryGetValue(index, out var row)) row.Bind(m_entries[index]);
    }

    void PushFillsToRealizedRows()
    {
        foreach (var (index, row) in m_realizedRows)
        {
            if (index < m_entries.Count) row.SetProgressFill(m_entries[index]);
        }
    }
}
