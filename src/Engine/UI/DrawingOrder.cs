using System.Runtime.InteropServices;
using Engine.Objects;

namespace Engine.UI;

/// <summary>Which graphics are visible, and in which order they are drawn. Looked up anew only after a change of the tree.</summary>
static class DrawingOrder
{
    static readonly List<Sheet> s_sheets = [];
    static int s_hierarchyVersion = -1;

    /// <summary>From back to front.</summary>
    public static ReadOnlySpan<Sheet> Sheets
    {
        get
        {
            if (s_hierarchyVersion != SceneObject.HierarchyVersion) Collect();
            return CollectionsMarshal.AsSpan(s_sheets);
        }
    }

    public static void Forget() => s_hierarchyVersion = -1;

    static void Collect()
    {
        s_hierarchyVersion = SceneObject.HierarchyVersion;
        s_sheets.Clear();
        foreach (var canvas in Canvases.All)
        {
            if (!canvas.IsRoot) continue;
            var sheet = Open(canvas);
            Collect(canvas.Owner, sheet);
        }

        s_sheets.Sort(static (a, b) => Compare(a.Canvas, b.Canvas));
    }

    static void Collect(SceneObject o, Sheet sheet)
    {
        foreach (var component in o.Components)
        {
            if (component is Graphic && component.IsRunning) sheet.Graphics.Add((Graphic)component);
        }

        foreach (var child in o.Children)
        {
            if (!child.IsActive) continue;
            var canvas = child.Get<Canvas>();
            if (canvas == null) Collect(child, sheet);
            else if (canvas.Enabled) Collect(child, canvas.OverrideSorting ? Open(canvas) : sheet);
        }
    }

    static Sheet Open(Canvas canvas)
    {
        var sheet = new Sheet(canvas);
        s_sheets.Add(sheet);
        return sheet;
    }

    static int Compare(Canvas a, Canvas b)
    {
        var (modeA, modeB) = (a.Root.Mode, b.Root.Mode);
        if (modeA != modeB) return modeA == CanvasMode.Camera ? -1 : 1;
        return a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.InstanceId.CompareTo(b.InstanceId);
    }
}
