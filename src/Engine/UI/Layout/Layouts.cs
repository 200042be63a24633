using Engine.Logging;
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>
/// Rebuilds the dirty layouts once before drawing. Widths are resolved top-down before heights, since a text's height depends on
/// its width.
/// </summary>
public static class Layouts
{
    /// <summary>Layouts that keep invalidating each other are cut off after this many passes, until the next frame.</summary>
    const int MaxRounds = 8;

    static readonly List<LayoutGroup> s_groups = [];
    static List<Rect> s_dirty = [];
    static List<Rect> s_rebuilding = [];
    static Rect? s_current;
    static int s_childrenVersion;
    static int s_seenVersions;
    static bool s_isUpdating;

    /// <summary>The sizes that an object wants, or that its children have, changed.</summary>
    public static void SetDirty(SceneObject o)
    {
        var rect = Rect.Of(o);
        if (rect == null || !o.IsActive) return;
        var root = FindRoot(rect);
        if (root != null && !ReferenceEquals(root, s_current) && !s_dirty.Contains(root)) s_dirty.Add(root);
    }

    /// <summary>Lays out one rectangle and all that lies below it before the call returns.</summary>
    public static void RebuildNow(Rect rect)
    {
        Arrange(rect);
        for (int round = 0; round < MaxRounds; round++)
        {
            var nested = s_dirty.Find(r => r != null && r.Owner.IsBelow(rect.Owner));
            if (nested == null) return;
            s_dirty.Remove(nested);
            Arrange(nested);
        }
    }

    /// <summary>Lays out everything that needs it. <see cref="Canvases.UpdateNow"/> does so, too.</summary>
    public static void Update()
    {
        if (s_isUpdating) return;
        s_isUpdating = true;
        try
        {
            FindChangedChildren();
            for (int round = 0; s_dirty.Count > 0 && round < MaxRounds; round++) ArrangeDirty();
        }
        finally { s_isUpdating = false; }
    }

    /// <summary>Call when a child was added, removed or stopped taking part anywhere.</summary>
    internal static void ChildrenChanged() => s_childrenVersion++;

    /// <summary>A rectangle appeared or was resized, so the parent's layout must be rebuilt.</summary>
    internal static void MakeRoom(Rect rect)
    {
        if (s_groups.Count > 0 && GroupOf(rect.Parent) != null) SetDirty(rect.Owner);
    }

    internal static void Add(LayoutGroup group)
    {
        s_groups.Add(group);
        SetDirty(group.Owner);
    }

    internal static void Remove(LayoutGroup group)
    {
        s_groups.Remove(group);
        SetDirty(group.Owner);
    }

    internal static LayoutGroup? GroupOf(Rect? rect)
    {
        if (rect == null) return null;
        var group = rect.Owner.Get<LayoutGroup>();
        return group != null && group.IsActiveAndEnabled ? group : null;
    }

    /// <summary>The participating children are rechecked only after the hierarchy has changed somewhere.</summary>
    static void FindChangedChildren()
    {
        int versions = s_childrenVersion + SceneObject.HierarchyVersion;
        if (versions == s_seenVersions) return;
        s_seenVersions = versions;
        foreach (var group in s_groups)
        {
            if (group.HasOtherChildren()) SetDirty(group.Owner);
        }
    }

    /// <summary>The topmost rectangle of the chain of layouts that a change can affect.</summary>
    static Rect? FindRoot(Rect rect)
    {
        var root = rect;
        for (var parent = rect.Parent; parent != null && GroupOf(parent) != null; parent = parent.Parent) root = parent;
        return ReferenceEquals(root, rect) && !IsLaidOut(rect) ? null : root;
    }

    static void ArrangeDirty()
    {
        (s_dirty, s_rebuilding) = (s_rebuilding, s_dirty);
        foreach (var rect in s_rebuilding)
        {
            if (rect != null && rect.Owner.IsActive) Arrange(rect);
        }

        s_rebuilding.Clear();
    }

    static bool IsLaidOut(Rect rect) => GroupOf(rect) != null || SizeFitter.Of(rect) != null;

    static void Arrange(Rect root)
    {
        var outer = s_current;
        s_current = root;
        try
        {
            Measure(root, Axis.Horizontal);
            Place(root, Axis.Horizontal);
            Measure(root, Axis.Vertical);
            Place(root, Axis.Vertical);
        }
        finally { s_current = outer; }
    }

    /// <summary>Bottom-up pass: how much room each layout wants.</summary>
    static void Measure(Rect rect, Axis axis)
    {
        var group = GroupOf(rect);
        if (group == null) return;
        if (axis == Axis.Horizontal) group.CollectChildren();
        foreach (var child in group.Children) Measure(child, axis);
        try { group.Measure(axis); }
        catch (Exception e) { EngineLog.CallbackFailed(group, nameof(group.Measure), e); }
    }

    /// <summary>Top-down pass: how much each one gets.</summary>
    static void Place(Rect rect, Axis axis)
    {
        var fitter = SizeFitter.Of(rect);
        if (fitter != null) fitter.Fit(rect, axis);
        var group = GroupOf(rect);
        if (group == null) return;
        try { group.Place(axis); }
        catch (Exception e) { EngineLog.CallbackFailed(group, nameof(group.Place), e); }
        foreach (var child in group.Children) Place(child, axis);
    }
}
