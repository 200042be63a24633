/*
 * Reflects over a component class once and caches the result by type, so that callbacks the class
 * leaves empty cost nothing per frame. Component's constructor fetches its kind through Of,
 * ComponentLoops and SceneObject read the flags, and cloning uses Create to make a blank component
 * of the same class.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Objects;

/// <summary>What the frame loop needs to know of a component class: its order, and which callbacks it has at all.</summary>
sealed class ComponentKind
{
    static readonly ConcurrentDictionary<Type, ComponentKind> s_kinds = new();

    readonly Type m_type;

    ComponentKind(Type type)
    {
        m_type = type;
        Order = type.GetCustomAttribute<ExecutionOrderAttribute>(inherit: true) is { } order ? order.Order : 0;
        HasStart = Overrides(type, nameof(Component.OnStart));
        HasPhysicsStep = Overrides(type, nameof(Component.OnPhysicsStep));
        HasUpdate = Overrides(type, nameof(Component.OnUpdate));
        HasLateUpdate = Overrides(type, nameof(Component.OnLateUpdate));
        HasMoved = Overrides(type, nameof(Component.OnMoved));
    }

    public int Order { get; }

    public bool HasStart { get; }

    public bool HasPhysicsStep { get; }

    public bool HasUpdate { get; }

    public bool HasLateUpdate { get; }

    public bool HasMoved { get; }

    /// <summary>
    /// Threads racing on a new type may each build a kind, but all get the one that was stored.
    /// </summary>
    public static ComponentKind Of(Type type) => s_kinds.GetOrAdd(type, static t => new ComponentKind(t));

    public Component Create() => (Component)Activator.CreateInstance(m_type)!;

    /// <summary>
    /// An override in any class between Component and this type counts. NonPublic is needed for
    /// OnMoved, which is internal; without it GetMethod would return null.
    /// </summary>
    static bool Overrides(Type type, string method) =>
        type.GetMethod(method, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)!
            .DeclaringType != typeof(Component);
}
