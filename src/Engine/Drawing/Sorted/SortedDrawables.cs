using System.Runtime.InteropServices;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Registry of the sorted drawables. Components add themselves in OnEnable and remove themselves in OnDisable.</summary>
public static class SortedDrawables
{
    static readonly List<ISortedDrawable> s_drawables = [];
    static readonly List<ISortedDrawable> s_onlyNow = [];
    static readonly SortedList s_sorted = new();

    public static void Add(ISortedDrawable drawable) => s_drawables.Add(drawable);

    public static void Remove(ISortedDrawable drawable) => s_drawables.Remove(drawable);

    /// <summary>Adds a drawable for the next pass only.</summary>
    internal static void AddForNextPass(ISortedDrawable drawable) => s_onlyNow.Add(drawable);

    internal static void Draw(in DrawContext context)
    {
        foreach (var drawable in CollectionsMarshal.AsSpan(s_drawables)) Collect(drawable, context.Camera);
        foreach (var drawable in CollectionsMarshal.AsSpan(s_onlyNow)) Collect(drawable, context.Camera);
        s_onlyNow.Clear();
        s_sorted.Draw(context);
        context.Quads.Flush();
    }

    static void Collect(ISortedDrawable drawable, Camera camera)
    {
        // A group stands for all of its members, and joins with the first of them.
        while (drawable.Group is var group && group != null)
        {
            bool isNew = group.Collect(drawable, camera);
            if (!isNew) return;
            drawable = group;
        }

        s_sorted.Add(drawable, camera);
    }
}
