using System.Numerics;

namespace Core.Gameplay;

/// <summary>The sizes of rod and heads.</summary>
public partial class Hammer
{
    /// <summary>Where the heads sit on the rod.</summary>
    [Authored] SceneObject m_hammer1Slot = null!;

    [Authored] SceneObject m_hammer2Slot = null!;

    /// <summary>The heads themselves.</summary>
    [Authored] SceneObject m_hammer1ScalePivot = null!;

    [Authored] SceneObject m_hammer2ScalePivot = null!;
    [Authored] SceneObject m_rodTransform = null!;
    [Authored] float m_hammer1Scale = 1;
    [Authored] float m_hammer2Scale = 1;

    /// <summary>Relative to a head of size 1.</summary>
    [Authored] float m_rodDiameter = 1;

    [Authored] float m_rodLength = 5;
    [Authored] bool m_showTwoHeads;

    /// <summary>The heads sit at the ends of the stretched rod, but are not stretched with it.</summary>
    void ApplyScales()
    {
        var body = m_rb != null ? m_rb.Owner : Owner;
        m_hammer1ScalePivot.SetParent(body);
        m_hammer2ScalePivot.SetParent(body);
        m_hammer1ScalePivot.LocalScale = new Vector3(m_hammer1Scale);
        m_hammer2ScalePivot.LocalScale = new Vector3(m_hammer2Scale);
        float diameter = (m_hammer1Scale + m_hammer2Scale) / 2 * m_rodDiameter;
        m_rodTransform.LocalScale = new Vector3(diameter, m_rodLength, diameter);
        PutInto(m_hammer1Slot, m_hammer1ScalePivot, Quaternion.Identity);
        PutInto(m_hammer2Slot, m_hammer2ScalePivot, new Quaternion(0, 0, 1, 0));
        m_hammer2ScalePivot.SetActive(m_showTwoHeads);
    }

    static void PutInto(SceneObject slot, SceneObject head, Quaternion rotation)
    {
        head.SetParent(slot);
        head.LocalPosition = Vector3.Zero;
        head.LocalRotation = rotation;
    }
}
