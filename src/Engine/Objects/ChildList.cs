namespace Engine.Objects;

/// <summary>
/// The children of an object, in order. Enumerating them allocates nothing, and the loop may destroy or reparent the current
/// child.
/// </summary>
public readonly struct ChildList
{
    readonly List<SceneObject> m_children;

    internal ChildList(List<SceneObject> children) => m_children = children;

    public int Length => m_children.Count;

    public SceneObject this[int index] => m_children[index];

    public SceneObject[] ToArray() => [.. m_children];

    public Enumerator GetEnumerator() => new(m_children);

    /// <summary>Stays valid when children that it has visited are removed.</summary>
    public struct Enumerator
    {
        readonly List<SceneObject> m_children;
        int m_next;
        int m_count;

        internal Enumerator(List<SceneObject> children) => m_children = children;

        public SceneObject Current { get; private set; } = null!;

        public bool MoveNext()
        {
            int removed = m_count - m_children.Count;
            if (removed > 0)
            {
                int place = m_children.IndexOf(Current);
                m_next = place >= 0 ? place + 1 : Math.Max(m_next - removed, 0);
            }

            m_count = m_children.Count;
            if (m_next >= m_count) return false;
            Current = m_children[m_next++];
            return true;
        }
    }
}
