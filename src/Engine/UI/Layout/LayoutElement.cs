using System.Numerics;
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>Overrides an object's layout sizes. A negative value leaves that size to the object's other components.</summary>
public sealed class LayoutElement : Component, ILayoutSizes
{
    Vector2 m_min = new(-1);
    Vector2 m_preferred = new(-1);

    /// <summary>The object stays where it is, as if it were no child of the layout.</summary>
    [Authored] public bool IgnoreLayout { get; set { if (Set(ref field, value)) Layouts.ChildrenChanged(); } }

    [Authored] public float MinWidth { get => m_min.X; set { if (Set(ref m_min.X, value)) Layouts.SetDirty(Owner); } }

    [Authored] public float MinHeight { get => m_min.Y; set { if (Set(ref m_min.Y, value)) Layouts.SetDirty(Owner); } }

    [Authored] public float PreferredWidth { get => m_preferred.X; set { if (Set(ref m_preferred.X, value)) Layouts.SetDirty(Owner); } }

    [Authored]
    public float PreferredHeight { get => m_preferred.Y; set { if (Set(ref m_preferred.Y, value)) Layouts.SetDirty(Owner); } }

    public LayoutSizes GetSizes(Axis axis) => new(m_min[(int)axis], m_preferred[(int)axis]);

    public override void OnEnable() => Reconsider();

    public override void OnDisable() => Reconsider();

    void Reconsider()
    {
        Layouts.ChildrenChanged();
        Layouts.SetDirty(Owner);
    }
}
