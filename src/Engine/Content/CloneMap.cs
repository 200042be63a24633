using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Maps originals to their copies during one clone operation, so that references within the cloned tree are remapped and all
/// others stay as they are.
/// </summary>
sealed class CloneMap
{
    static readonly Stack<CloneMap> s_pool = new();

    readonly Dictionary<EngineObject, EngineObject> m_copies = [];
    readonly List<(Component Original, Component Copy)> m_components = [];

    /// <summary>Must be returned to the pool. Pooled, since a clone can start while another map is in use.</summary>
    public static CloneMap Rent() => s_pool.TryPop(out var map) ? map : new CloneMap();

    public void Return()
    {
        m_copies.Clear();
        m_components.Clear();
        s_pool.Push(this);
    }

    public void Add(SceneObject original, SceneObject copy) => m_copies.Add(original, copy);

    public void Add(Component original, Component copy)
    {
        m_copies.Add(original, copy);
        m_components.Add((original, copy));
    }

    /// <summary>Call once the whole tree has been created.</summary>
    public void CopyMembers()
    {
        foreach (var (original, copy) in m_components) CopyMembers(original, copy);
    }

    /// <summary>
    /// By reflection: most classes are cloned only a few times, and a method generated for each took longer to compile.
    /// </summary>
    public void CopyMembers(object from, object to)
    {
        foreach (var member in AuthoredType.Of(from.GetType()).Members)
        {
            if (!member.IsShorthand) member.Set(to, Copy(member.Get(from), member.Type));
        }
    }

    public T CopyOf<T>(T original) where T : EngineObject => (T)m_copies[original];

    public object Translate(EngineObject original) => m_copies.TryGetValue(original, out var copy) ? copy : original;

    /// <summary>The value as the copy should have it.</summary>
    public T CopyValue<T>(T value) => (T)Copy(value, typeof(T))!;

    object? Copy(object? value, Type type) => value != null && CopyRules.For(type) is { } rule ? rule(value, this) : value;
}
