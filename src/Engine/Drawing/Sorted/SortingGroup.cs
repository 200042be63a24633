using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Draws everything below its object together: nothing else comes between, whatever the orders inside.</summary>
public sealed class SortingGroup : Component, ISortedDrawable
{
    readonly SortedList m_members = new();
    bool m_isCollected;

    [Authored] public int SortingLayer { get; set; }

    [Authored] public int SortingOrder { get; set; }

    /// <summary>Takes its place among everything, not within the groups above it.</summary>
    [Authored] public bool AtRoot { get; set; }

    /// <summary>
    /// Incremented when any group is enabled or disabled, which invalidates the group that renderers have cached.
    /// </summary>
    internal static int Version { get; private set; }

    SortingGroup? ISortedDrawable.Group => AtRoot ? null : FindFor(Owner.Parent);

    /// <summary>The nearest running group, the object's own first.</summary>
    public static SortingGroup? FindFor(SceneObject? o)
    {
        for (; o != null; o = o.Parent)
        {
            var group = o.Get<SortingGroup>();
            if (group != null && group.IsActiveAndEnabled) return group;
        }

        return null;
    }

    public override void OnEnable() => Version++;

    public override void OnDisable() => Version++;

    public float DistanceTo(Camera camera) => camera.DistanceOf(Owner.Position);

    /// <summary>True for the group's first member in a pass: then the group itself has to be collected.</summary>
    internal bool Collect(ISortedDrawable member, Camera camera)
    {
        m_members.Add(member, camera);
        if (m_isCollected) return false;
        return m_isCollected = true;
    }

    void ISortedDrawable.Draw(in DrawContext context)
    {
        m_isCollected = false;
        m_members.Draw(context);
    }
}
