namespace Core.UI;

/// <summary>
/// Lets a clip change which of several siblings is in front: the highest order. Other siblings keep their places.
/// </summary>
public sealed class UISiblingOrder : Component
{
    static readonly List<UISiblingOrder> s_participants = [];
    static readonly List<int> s_slots = [];

    [Authored] float m_order;

    public float Order
    {
        get => m_order;
        set
        {
            m_order = value;
            Apply();
        }
    }

    public override void OnEnable() => Apply();

    public void Apply()
    {
        var parent = Owner.Parent;
        if (parent == null) return;
        for (int i = 0; i < parent.ChildCount; i++)
        {
            if (!parent.Child(i).TryGet(out UISiblingOrder? sibling) || !sibling.Enabled) continue;
            s_participants.Add(sibling);
            s_slots.Add(i);
        }

        s_participants.Sort(static (a, b) => (a.m_order, a.Owner.SiblingIndex).CompareTo((b.m_order, b.Owner.SiblingIndex)));
        for (int i = 0; i < s_participants.Count; i++) Swap(s_participants[i].Owner, parent.Child(s_slots[i]));
        s_participants.Clear();
        s_slots.Clear();
    }

    /// <summary>Moving just one would shift the siblings between them.</summary>
    static void Swap(SceneObject a, SceneObject b)
    {
        if (a == b) return;
        int place = a.SiblingIndex;
        a.SiblingIndex = b.SiblingIndex;
        b.SiblingIndex = place;
    }
}
