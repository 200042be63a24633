using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Objects;

namespace Engine.UI.Painting;

/// <summary>Which graphics are visible, and in which order they are drawn. Rebuilt only after the tree changes.</summary>
static class Sheets
{
    static readonly List<Sheet> s_sheets = [];
    static readonly Dictionary<SortingGroup, Sheet> s_groupSheets = [];
    static readonly GroupAlphas s_alphas = new();
    static int s_version = -1;

    /// <summary>From back to front.</summary>
    public static ReadOnlySpan<Sheet> All
    {
        get
        {
            if (s_version != TreeVersion) Collect();
            Sort();
            return CollectionsMarshal.AsSpan(s_sheets);
        }
    }

    static int TreeVersion => SceneObject.HierarchyVersion + SortingGroup.Version;

    public static void Forget() => s_version = -1;

    /// <summary>Brings the quads of all sheets up to date.</summary>
    public static void Update()
    {
        if (GraphicsDevice.Current == null) return;
        var sheets = All;
        bool groupsChanged = s_alphas.Update();
        foreach (var sheet in sheets) sheet.Update(s_alphas, groupsChanged);
    }

    /// <summary>Uploads the textures that are about to be drawn, if they aren't on the GPU yet.</summary>
    public static void LoadTextures()
    {
        // All are started before the first is waited for, so that their files are decoded in parallel.
        foreach (var sheet in s_sheets) sheet.LoadTextures(static texture => texture.ReadAhead());
        foreach (var sheet in s_sheets) sheet.LoadTextures(static texture => texture.Load());
    }

    public static bool HasOneBeforeCamera() => s_sheets.Exists(static sheet => sheet.Camera != null && sheet.Entries.Count > 0);

    static void Collect()
    {
        s_version = TreeVersion;
        foreach (var sheet in s_sheets) SortedDrawables.Remove(sheet);
        s_sheets.Clear();
        s_alphas.Clear();
        foreach (var canvas in Canvases.All)
        {
            if (!canvas.IsRoot) continue;
            int group = UnreadScreens.Hide(canvas.Owner.Parent) ? s_alphas.AddHidden() : 0;
            Collect(canvas.Owner, Open(canvas.Sheet), group, 0);
        }

        foreach (var sheet in s_sheets)
        {
            if (sheet.Camera != null) SortedDrawables.Add(sheet);
        }

        foreach (var (group, sheet) in s_groupSheets)
        {
            if (group != null) continue;
            sheet.Release();
            s_groupSheets.Remove(group!);
        }
    }

    static void Collect(SceneObject o, Sheet sheet, int group, int clip)
    {
        int clipBelow = clip;
        if (UnreadScreens.Contains(o)) group = s_alphas.AddHidden();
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
            var lifted = FindSheet(child, sheet);
            if (lifted != null) Collect(child, lifted, group, ReferenceEquals(lifted, sheet) ? clipBelow : 0);
        }
    }

    /// <summary>The parent's sheet, or one of its own; null if its canvas is switched off.</summary>
    static Sheet? FindSheet(SceneObject o, Sheet parent)
    {
        foreach (var component in o.Components)
        {
            if (component is Canvas canvas && !canvas.IsDestroyed)
            {
                if (!canvas.IsRunning) return null;
                return canvas.OverrideSorting ? Open(canvas.Sheet) : parent;
            }

            if (component is not SortingGroup group || !group.IsRunning) continue;
            if (!s_groupSheets.TryGetValue(group, out var sheet) || sheet.Canvas != parent.Canvas)
                s_groupSheets[group] = sheet = new Sheet(parent.Canvas, group);
            return Open(sheet);
        }

        return parent;
    }

    static Sheet Open(Sheet sheet)
    {
        sheet.Begin(s_sheets.Count);
        s_sheets.Add(sheet);
        return sheet;
    }

    /// <summary>Orders may change in any frame, but rarely do; then there is nothing to move.</summary>
    static void Sort()
    {
        for (int i = 1; i < s_sheets.Count; i++)
        {
            var sheet = s_sheets[i];
            int at = i;
            for (; at > 0 && Compare(s_sheets[at - 1], sheet) > 0; at--) s_sheets[at] = s_sheets[at - 1];
            s_sheets[at] = sheet;
        }
    }

    /// <summary>Overlays, which have no camera, lie over everything else.</summary>
    static int Compare(Sheet a, Sheet b)
    {
        if (a.Camera != b.Camera) return (a.Camera == null).CompareTo(b.Camera == null);
        if (a.SortingLayer != b.SortingLayer) return a.SortingLayer.CompareTo(b.SortingLayer);
        return a.SortingOrder != b.SortingOrder ? a.SortingOrder.CompareTo(b.SortingOrder) : a.Number.CompareTo(b.Number);
    }
}
