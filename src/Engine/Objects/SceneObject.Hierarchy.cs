namespace Engine.Objects;

public sealed partial class SceneObject
{
    readonly List<SceneObject> m_children = [];
    SceneObject? m_parent;

    public SceneObject? Parent => m_parent;

    public int ChildCount => m_children.Count;

    /// <summary>The topmost object above this one, or the object itself.</summary>
    public SceneObject Root
    {
        get
        {
            var top = this;
            while (!ReferenceEquals(top.m_parent, null)) top = top.m_parent;
            return top;
        }
    }

    /// <summary>The place among the parent's children or the scene's roots. Out of range means first or last.</summary>
    public int SiblingIndex
    {
        get => Siblings.IndexOf(this);
        set
        {
            ThrowIfDead();
            var siblings = Siblings;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            HierarchyVersion++;
        }
    }

    /// <summary>Incremented by any change of order or parent, which invalidates cached tree orders.</summary>
    public static int HierarchyVersion { get; private set; }

    List<SceneObject> Siblings =>
        !ReferenceEquals(m_parent, null) ? m_parent.m_children
        : Scene is { } scene ? scene.RootList
        : throw new InvalidOperationException($"{this} is a template and has no siblings.");

    public SceneObject Child(int index) => m_children[index];

    public ChildList Children => new(m_children);

    /// <summary>Moves the object below another parent, or to its scene's top. Its active state follows the new parent.</summary>
    public void SetParent(SceneObject? parent, bool keepWorldPlace = true)
    {
        ThrowIfDead();
        if (parent == null) parent = null;
        if (ReferenceEquals(parent, m_parent) && Scene != null) return;
        if (!ReferenceEquals(parent, null) && parent.IsBelow(this))
            throw new ArgumentException($"{parent} lies below {this} and can't become its parent.");

        var (position, rotation, scale) = keepWorldPlace ? (Position, Rotation, LossyScale) : default;
        var scene = !ReferenceEquals(parent, null) ? parent.Scene : Scene ?? Scenes.Active;
        if (!ReferenceEquals(m_parent, null)) m_parent.m_children.Remove(this);
        else if (Scene is { } old) old.RootList.Remove(this);

        m_parent = parent;
        if (!ReferenceEquals(parent, null)) parent.m_children.Add(this);
        else scene!.RootList.Add(this);
        SetSceneBelow(scene);
        HierarchyVersion++;
        Invalidate();
        if (keepWorldPlace) PlaceInWorld(position, rotation, scale);
        m_layoutPlace?.OnParentReplaced(keepWorldPlace);
        NotifyParentChanged();
        RefreshActive();
    }

    /// <summary>True for the object itself and everything under it.</summary>
    public bool IsBelow(SceneObject other)
    {
        for (var o = this; !ReferenceEquals(o, null); o = o.m_parent)
        {
            if (ReferenceEquals(o, other)) return true;
        }

        return false;
    }

    /// <summary>A direct child by name or a descendant by path, such as "Layout/ActiveView"; inactive ones count.</summary>
    public SceneObject? Find(string path)
    {
        var o = this;
        foreach (var range in path.AsSpan().Split('/'))
        {
            o = o.DirectChild(path.AsSpan(range));
            if (ReferenceEquals(o, null)) return null;
        }

        return o;
    }

    /// <summary>The first object of that name below this one, in tree order; inactive ones count.</summary>
    public SceneObject? FindBelow(string name)
    {
        foreach (var child in Children)
        {
            if (child.Name == name) return child;
            var found = child.FindBelow(name);
            if (found != null) return found;
        }

        return null;
    }

    /// <summary>Moves a root to another scene, with all below it.</summary>
    internal void MoveTo(Scene scene)
    {
        if (!ReferenceEquals(m_parent, null)) SetParent(null);
        Scene?.RootList.Remove(this);
        scene.RootList.Add(this);
        SetSceneBelow(scene);
        HierarchyVersion++;
        RefreshActive();
    }

    SceneObject? DirectChild(ReadOnlySpan<char> name)
    {
        foreach (var child in Children)
        {
            if (name.SequenceEqual(child.Name)) return child;
        }

        return null;
    }

    void SetSceneBelow(Scene? scene)
    {
        Scene = scene;
        foreach (var child in Children) child.SetSceneBelow(scene);
    }
}
