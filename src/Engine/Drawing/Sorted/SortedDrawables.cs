using System.Runtime.InteropServices;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Everything that cameras draw in order. Components join in OnEnable and leave in OnDisable.</summary>
public static class SortedDrawables
{
    static readonly List<ISortedDrawable> s_drawables = [];
    static readonly List<ISortedDrawable> s_onlyNow = [];
    static Entry[] s_visible = new Entry[64];

    public static void Add(ISortedDrawable drawable) => s_drawables.Add(drawable);

    public static void Remove(ISortedDrawable drawable) => s_drawables.Remove(drawable);

    /// <summary>For what isn't always drawn in order.</summary>
    internal static void AddForNextPass(ISortedDrawable drawable) => s_onlyNow.Add(drawable);

    internal static void Draw(in DrawContext context)
    {
        var visible = Sort(context.Camera);
        foreach (var entry in visible) entry.Drawable.Draw(context);
    }

    static ReadOnlySpan<Entry> Sort(Camera camera)
    {
        int count = 0, most = s_drawables.Count + s_onlyNow.Count;
        if (s_visible.Length < most) s_visible = new Entry[most * 2];
        foreach (var drawable in CollectionsMarshal.AsSpan(s_drawables)) Add(drawable, camera, ref count);
        foreach (var drawable in CollectionsMarshal.AsSpan(s_onlyNow)) Add(drawable, camera, ref count);
        s_onlyNow.Clear();

        var entries = s_visible.AsSpan(0, count);
        entries.Sort(static (a, b) =>
            a.Order != b.Order ? a.Order.CompareTo(b.Order)
            : a.Distance != b.Distance ? b.Distance.CompareTo(a.Distance)
            : a.Age.CompareTo(b.Age));
        s_visible.AsSpan(count).Clear();
        return entries;
    }

    static void Add(ISortedDrawable drawable, Camera camera, ref int count)
    {
        if (!Layers.Contains(camera.LayerMask, drawable.Layer)) return;
        long order = (long)drawable.SortingLayer << 32 | (uint)(drawable.SortingOrder ^ int.MinValue);
        s_visible[count] = new Entry(drawable, order, drawable.DistanceTo(camera), count);
        count++;
    }

    readonly record struct Entry(ISortedDrawable Drawable, long Order, float Distance, int Age);
}
