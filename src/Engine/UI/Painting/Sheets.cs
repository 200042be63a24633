using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Objects;

namespace Engine.UI.Painting;

/// <summary>Which graphics are visible, and in which order they are drawn. Looked up anew only after a change of the tree.</summary>
static class Sheets
{
    static readonly List<Sheet> s_sheets = [];
    static readonly GroupAlphas s_alphas = new();
    static int s_hierarchyVersion = -1;

    /// <summary>From back to front.</summary>
    public static ReadOnlySpan<Sheet> All
    {
        get
        {
            if (s_hierarchyVersion != SceneObject.HierarchyVersion) Collect();
            return CollectionsMarshal.AsSpan(s_sheets);
        }
    }

    public static void Forget() => s_hierarchyVersion = -1;

    /// <summary>Brings the quads of all sheets up to date.</summary>
    public static void Update()
    {
        var sheets = All;
        bool groupsChanged = s_alphas.Update();
        foreach (var sheet in sheets) sheet.Update(s_alphas, groupsChanged);
    }

    static void Collect()
    {
        s_hierarchyVersion = SceneObject.HierarchyVersion;
        foreach (var sheet in s_sheets) SortedDrawables.Remove(sheet);
        s_sheets.Clear();
        s_alphas.Clear();
        foreach (var canvas in Canvases.All)
        {
            if (canvas.IsRoot) Collect(canvas.Owner, Open(canvas), 0, 0);
        }

        s_sheets.Sort(static (a, b) => Compare(a.Canvas, b.Canvas));
        foreach (var sheet in s_sheets)
        {
            if (sheet.Canvas.EventCamera != null) SortedDrawables.Add(sheet);
        }
    }

    static void Collect(SceneObject o, Sheet sheet, int group, int clip)
    {
        int clipBelow = clip;
        foreach (var component in o.Components)
        {
            if (!component.IsRunning) continue;
            if (component is CanvasGroup g) group = s_alphas.Add(g, group);
            else if (component is Clip c) clipBelow = sheet.Add(c, clip);
        }

        foreach (var component in o.Components)
        {
            if (component.IsRunning && component is Graphic graphic) sheet.Add(graphic, group, clip);
        }

        foreach (var child in o.Children)
        {
            if (!child.IsActive) continue;
            var canvas = child.Get<Canvas>();
            if (canvas == null || canvas.IsRunning && !canvas.OverrideSorting) Collect(child, sheet, group, clipBelow);
            else if (canvas.IsRunning) Collect(child, Open(canvas), group, 0);
        }
    }

    static Sheet Open(Canvas canvas)
    {
        var sheet = canvas.Sheet;
        sheet.Clear();
        s_sheets.Add(sheet);
        return sheet;
    }

    static int Compare(Canvas a, Canvas b)
    {
        var (cameraA, cameraB) = (a.EventCamera, b.EventCamera);
        if (cameraA != cameraB) return (cameraA != null ? cameraA.Order : int.MaxValue).CompareTo(cameraB != null ? cameraB.Order : int.MaxValue);
        if (a.SortingLayer != b.SortingLayer) return a.SortingLayer.CompareTo(b.SortingLayer);
        return a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.InstanceId.CompareTo(b.InstanceId);
    }
}
