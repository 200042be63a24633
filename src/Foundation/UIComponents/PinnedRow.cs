using System.Numerics;
using Engine.Objects;
using Engine.UI;

namespace Foundation.UIComponents;

/// <summary>
/// For the copy of a player's row that is pinned to the foot of a list: while it is shown, the list ends above it instead of
/// running on behind it.
/// </summary>
public sealed class PinnedRow : Component
{
    [Authored] ClipRect m_list = null!;
    [Authored] float m_gap = 12;

    public override void OnLateUpdate()
    {
        var top = Owner.ToWorld(new Vector3(0, Get<Rect>()!.Area.Max.Y, 0));
        EndListAt(m_list.Owner.ToLocal(top).Y - m_list.Get<Rect>()!.Area.Min.Y + m_gap);
    }

    public override void OnDisable()
    {
        if (m_list != null) EndListAt(0);
    }

    void EndListAt(float height) => m_list.Padding = m_list.Padding with { W = height };
}
