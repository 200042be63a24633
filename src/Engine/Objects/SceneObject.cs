using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Maths;

namespace Engine.Objects;

/// <summary>
/// A node of a scene's tree: a name, a transform, children and components. An object outside of any scene is a template: inert,
/// to be cloned. In the transform x is right, y up and z into the screen; angles are in degrees.
/// </summary>
public sealed class SceneObject : EngineObject
{
    readonly List<SceneObject> m_children = [];
    readonly List<Component> m_components = [];
    SceneObject? m_parent;

    Vector3 m_localPosition;

    // Valid for an object only if it is valid for all above it, so a change can stop at the first invalid one.
    bool m_worldIsValid;
    Matrix4x4 m_localToWorld = Matrix4x4.Identity;
    Quaternion m_rotation = Quaternion.Identity;
    bool m_hasMovedListeners;
    ILayoutPlace? m_layoutPlace;

    /// <summary>
    /// Makes an object at the top of the active scene, or below a parent. If that has been destroyed, the object lasts for this frame
    /// only.
    /// </summary>
    public SceneObject(string name, SceneObject? parent = null)
    {
        Name = name;
        if (parent != null) SetParent(parent, keepWorldPlace: false);
        else Scenes.Active.Adopt(this);
        EndWith(parent);
    }

    SceneObject(string name, bool activeSelf)
    {
        Name = name;
        ActiveSelf = activeSelf;
    }

    /// <summary>
    /// A copy without components and children. It knows its parent at once, since layouts ask for it, but the parent doesn't know
    /// the copy before <see cref="JoinParent"/>.
    /// </summary>
    internal SceneObject(SceneObject original, SceneObject? parent, Scene? scene) : this(original.Name, original.ActiveSelf)
    {
        (m_parent, Scene, Layer, Tag) = (parent, scene, original.Layer, original.Tag);
        (m_localPosition, LocalRotation, LocalScale) =
            (original.m_localPosition, original.LocalRotation, original.LocalScale);
    }

    /// <summary>The scene whose tree holds the object; null for a template.</summary>
    public Scene? Scene { get; private set; }

    /// <summary>One of 32 groups that cameras, lights and physics tell apart; see <see cref="Layers"/>.</summary>
    public int Layer { get; set => Set(ref field, value); }

    public string Tag { get; set; } = "";

    /// <summary>The object's own switch.</summary>
    public bool ActiveSelf { get; private set; } = true;

    /// <summary>The object and everything above it are switched on, and it belongs to a scene.</summary>
    public bool IsActive { get; private set; }

    public SceneObject? Parent => m_parent;

    public int ChildCount => m_children.Count;

    /// <summary>The place among the parent's children or the scene's roots. Out of range means first or last.</summary>
    public int SiblingIndex
    {
        get => Siblings.IndexOf(this);
        set
        {
            if (HasLeftTree()) return;
            var siblings = Siblings;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            HierarchyVersion++;
        }
    }

    public ChildList Children => new(m_children);

    /// <summary>All components in the order in which they were added.</summary>
    public ReadOnlySpan<Component> Components => CollectionsMarshal.AsSpan(m_components);

    [Authored]
    public Vector3 LocalPosition
    {
        get => m_localPosition;
        set
        {
            ThrowIfDead();
            MoveLocally(value);
            m_layoutPlace?.OnPositionWritten();
        }
    }

    [Authored] public Quaternion LocalRotation { get; set { if (Set(ref field, value)) Invalidate(); } } = Quaternion.Identity;

    [Authored] public Vector3 LocalScale { get; set { if (Set(ref field, value)) Invalidate(); } } = Vector3.One;

    /// <summary>Turns about z, then x, then y; each angle from 0 to 360.</summary>
    public Vector3 LocalEulerAngles
    {
        get => Angles.ToEuler(LocalRotation);
        set => LocalRotation = Angles.FromEuler(value);
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = ReferenceEquals(m_parent, null) ? value : m_parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        get
        {
            Validate();
            return m_rotation;
        }
        set => LocalRotation = ReferenceEquals(m_parent, null)
            ? value
            : Quaternion.Normalize(Quaternion.Conjugate(m_parent.Rotation) * value);
    }

    public Vector3 EulerAngles
    {
        get => Angles.ToEuler(Rotation);
        set => Rotation = Angles.FromEuler(value);
    }

    /// <summary>The scale seen in the world; exact unless parents are skewed.</summary>
    public Vector3 LossyScale
    {
        get
        {
            if (ReferenceEquals(m_parent, null)) return LocalScale;
            var unturned = LocalToWorld * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(m_rotation));
            return new Vector3(unturned.M11, unturned.M22, unturned.M33);
        }
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>For row vectors: a local point times this is the world point.</summary>
    public ref readonly Matrix4x4 LocalToWorld
    {
        get
        {
            Validate();
            return ref m_localToWorld;
        }
    }

    public Matrix4x4 WorldToLocal => Matrix4x4.Invert(LocalToWorld, out var inverse) ? inverse : default;

    /// <summary>Incremented by any change of order or parent, which invalidates cached tree orders.</summary>
    public static int HierarchyVersion { get; internal set; }

    /// <summary>The component that lays the object out, if there is one.</summary>
    internal ILayoutPlace? LayoutPlace => m_layoutPlace;

    List<SceneObject> Siblings =>
        !ReferenceEquals(m_parent, null) ? m_parent.m_children
        : Scene is { } scene ? scene.RootList
        : throw new InvalidOperationException($"{this} is a template and has no siblings.");

    /// <summary>Makes an inert object outside of any scene, to be filled and then cloned.</summary>
    public static SceneObject CreateTemplate(string name, bool activeSelf = true) => new(name, activeSelf);

    /// <summary>
    /// A copy of this object and everything below it, with all authored values, at the same local place below a parent
    /// or at the top of the active scene. What pointed into the original's tree points into the copy. The copy wakes up
    /// before the call returns, unless it is switched off. Below a destroyed parent it lasts for this frame only.
    /// </summary>
    public SceneObject Clone(SceneObject? parent = null) => Cloning.Clone(this, parent, null);

    /// <summary>As <see cref="Clone(SceneObject?)"/>, at a place in the world.</summary>
    public SceneObject Clone(Vector3 position, Quaternion rotation, SceneObject? parent = null) =>
        Cloning.Clone(this, parent, (position, rotation));

    /// <summary>Components below are enabled or disabled before the call returns.</summary>
    [Callable]
    public void SetActive(bool active)
    {
        ThrowIfDead();
        if (ActiveSelf == active) return;
        ActiveSelf = active;
        RefreshActive();
    }

    public SceneObject Child(int index) => m_children[index];

    /// <summary>Moves the object below another parent, or to its scene's top. Its active state follows the new parent.</summary>
    public void SetParent(SceneObject? parent, bool keepWorldPlace = true)
    {
        if (HasLeftTree()) return;
        if (parent == null) parent = null; // a destroyed one is none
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
        Lifecycle.ReportNewParent(this);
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

    public Vector3 ToWorld(Vector3 localPoint) => Vector3.Transform(localPoint, LocalToWorld);

    public Vector3 ToLocal(Vector3 worldPoint) => Vector3.Transform(worldPoint, WorldToLocal);

    /// <summary>A difference between points: turned and scaled, not moved.</summary>
    public Vector3 VectorToWorld(Vector3 localVector) => Vector3.TransformNormal(localVector, LocalToWorld);

    public Vector3 VectorToLocal(Vector3 worldVector) => Vector3.TransformNormal(worldVector, WorldToLocal);

    public void SetPlace(Vector3 position, Quaternion rotation)
    {
        Rotation = rotation;
        Position = position;
    }

    /// <summary>On an active object the component is created and enabled before the call returns.</summary>
    public T Add<T>() where T : Component, new() => (T)Attach(new T());

    public Component Add(Type type) => Attach((Component)Activator.CreateInstance(type)!);

    public T GetOrAdd<T>() where T : Component, new()
    {
        var found = Get<T>();
        return found != null ? found : Add<T>();
    }

    /// <summary>The first component of a class or interface on this object.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in Components)
        {
            if (component is T wanted && !component.IsDestroyed) return wanted;
        }

        return null;
    }

    public bool TryGet<T>([NotNullWhen(true)] out T? component) where T : class
    {
        component = Get<T>();
        return !ReferenceEquals(component, null);
    }

    /// <summary>The first one in tree order, this object first.</summary>
    public T? GetBelow<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !IsActive) return null;
        var found = Get<T>();
        if (!ReferenceEquals(found, null)) return found;
        foreach (var child in Children)
        {
            found = child.GetBelow<T>(includeInactive);
            if (!ReferenceEquals(found, null)) return found;
        }

        return null;
    }

    /// <summary>The nearest one, this object first, then up the tree.</summary>
    public T? GetAbove<T>(bool includeInactive = false) where T : class
    {
        for (var o = this; !ReferenceEquals(o, null); o = o.m_parent)
        {
            if (!includeInactive && !o.IsActive) continue;
            var found = o.Get<T>();
            if (!ReferenceEquals(found, null)) return found;
        }

        return null;
    }

    /// <summary>Adds all components of a class or interface on this object to a list.</summary>
    public void GetAll<T>(List<T> into) where T : class
    {
        foreach (var component in Components)
        {
            if (component is T wanted && !component.IsDestroyed) into.Add(wanted);
        }
    }

    /// <summary>Adds all of this object and everything below it to a list, in tree order.</summary>
    public void GetAllBelow<T>(List<T> into, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !IsActive) return;
        GetAll(into);
        foreach (var child in Children) child.GetAllBelow(into, includeInactive);
    }

    public List<T> GetAllBelow<T>(bool includeInactive = false) where T : class
    {
        var list = new List<T>();
        GetAllBelow(list, includeInactive);
        return list;
    }

    /// <summary>
    /// Calls a method by name on every component of this object that has one marked with <see cref="CallableAttribute"/>.
    /// No receiver is required. Components that haven't been created yet are skipped.
    /// </summary>
    public void Send(string method, object? argument = null)
    {
        foreach (var component in m_components.ToArray()) CallableMethod.Send(component, method, argument);
    }

    /// <summary>As <see cref="Send(string, object?)"/>, to this object and everything below it.</summary>
    public void SendBelow(string method, object? argument = null)
    {
        var components = new List<Component>();
        AddComponentsBelow(components);
        foreach (var component in components) CallableMethod.Send(component, method, argument);
    }

    /// <summary>
    /// A new object whose parent has been destroyed would stay at the top of the scene for ever. Its maker can still use it now.
    /// </summary>
    internal void EndWith(SceneObject? parent)
    {
        if (!ReferenceEquals(parent, null) && parent.IsDestroyed) DestroyQueue.EnqueueDelayed(this, 0);
    }

    /// <summary>A copy that belongs to no scene, to be changed before it is used.</summary>
    internal SceneObject CloneAsTemplate() => Cloning.Clone(this, null, null, asTemplate: true);

    /// <summary>For a copy: takes its place behind the other children, or at the top of its scene.</summary>
    internal void JoinParent()
    {
        if (!ReferenceEquals(m_parent, null)) m_parent.m_children.Add(this);
        else Scene?.RootList.Add(this);
    }

    /// <summary>For what has just been built: wakes it up, unless it or something above it is switched off.</summary>
    internal void BeginLife() => RefreshActive();

    /// <summary>Moves a root to another scene, with all below it.</summary>
    internal void MoveTo(Scene scene)
    {
        if (HasLeftTree()) return;
        if (!ReferenceEquals(m_parent, null)) SetParent(null);
        Scene?.RootList.Remove(this);
        scene.RootList.Add(this);
        SetSceneBelow(scene);
        HierarchyVersion++;
        RefreshActive();
    }

    /// <summary>Moves the object without telling the component that lays it out: for that component.</summary>
    internal void MoveLocally(Vector3 localPosition)
    {
        if (m_localPosition == localPosition) return;
        m_localPosition = localPosition;
        Invalidate();
    }

    internal Component Attach(Component component)
    {
        ThrowIfDead();
        component.Owner = this;
        m_components.Add(component);
        if (component.Kind.HasMoved) m_hasMovedListeners = true;
        if (component is ILayoutPlace place)
        {
            m_layoutPlace = place;
            place.OnAttached();
        }

        if (!IsActive) return component;
        Lifecycle.Create(component);
        if (component.IsActiveAndEnabled) Lifecycle.Enable(component);
        return component;
    }

    internal void Forget(Component component)
    {
        m_components.Remove(component);
        if (ReferenceEquals(component, m_layoutPlace)) m_layoutPlace = null;
    }

    internal void AddComponentsBelow(List<Component> list)
    {
        list.AddRange(m_components);
        foreach (var child in Children) child.AddComponentsBelow(list);
    }

    internal override void MarkDestroyed()
    {
        base.MarkDestroyed();
        foreach (var child in m_children) child.MarkDestroyed();
        foreach (var component in m_components) component.MarkDestroyed();

        // If the parent is destroyed too, the object stays its child and is torn down with it.
        if (ReferenceEquals(m_parent, null)) Scene?.Forget(this);
        else if (!m_parent.IsDestroyed) m_parent.m_children.Remove(this);
    }

    internal override void TearDown()
    {
        SetActiveBelow(false);
        Lifecycle.Deactivate(this);
        DestroyComponentsAndChildren();
    }

    void DestroyComponentsAndChildren()
    {
        for (int i = m_components.Count - 1; i >= 0 && i < m_components.Count; i--) m_components[i].DestroyNow();
        for (int i = m_children.Count - 1; i >= 0 && i < m_children.Count; i--) m_children[i].DestroyComponentsAndChildren();
        base.TearDown();
    }

    /// <summary>Recomputes the effective active state from the ancestors, and enables or disables what changed.</summary>
    void RefreshActive()
    {
        bool active = ActiveSelf && Scene is { IsBuilding: false } && (ReferenceEquals(m_parent, null) || m_parent.IsActive);
        if (active == IsActive) return;
        SetActiveBelow(active);
        if (active) Lifecycle.Activate(this);
        else Lifecycle.Deactivate(this);
    }

    void SetActiveBelow(bool active)
    {
        IsActive = active;
        foreach (var child in Children)
        {
            if (child.ActiveSelf && child.IsActive != active) child.SetActiveBelow(active);
        }
    }

    /// <summary>What is being destroyed can't take another place in the tree, in which it would stay for ever.</summary>
    bool HasLeftTree()
    {
        ThrowIfDead();
        return IsDestroyed;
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

    void PlaceInWorld(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Rotation = rotation;
        Position = position;
        var parentScale = ReferenceEquals(m_parent, null) ? Vector3.One : m_parent.LossyScale;
        LocalScale = new Vector3(Ratio(scale.X, parentScale.X), Ratio(scale.Y, parentScale.Y), Ratio(scale.Z, parentScale.Z));

        static float Ratio(float wanted, float given) => given != 0 ? wanted / given : wanted;
    }

    void Validate()
    {
        if (m_worldIsValid) return;
        m_localToWorld = Matrix4x4.CreateScale(LocalScale) * Matrix4x4.CreateFromQuaternion(LocalRotation);
        m_localToWorld.Translation = m_localPosition;
        m_rotation = LocalRotation;
        if (!ReferenceEquals(m_parent, null))
        {
            m_localToWorld *= m_parent.LocalToWorld;
            m_rotation = m_parent.m_rotation * LocalRotation;
        }

        m_worldIsValid = true;
    }

    void Invalidate()
    {
        if (!m_worldIsValid) return;
        m_worldIsValid = false;
        if (m_hasMovedListeners)
        {
            foreach (var component in Components)
            {
                if (component.Kind.HasMoved) component.OnMoved();
            }
        }

        foreach (var child in Children) child.Invalidate();
    }
}
