using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Drawing;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>
/// A platform with a top of any size. Model and collider are authored once; what lies near the rim keeps its shape, and the
/// middle stretches.
/// </summary>
public partial class Table : Platform
{
    /// <summary>Along the table's own x and z.</summary>
    [Authored] Vector2 m_size = new(4, 4);

    /// <summary>Draws the top.</summary>
    [Authored] MeshRenderer? m_filter;

    /// <summary>For a table with straight sides.</summary>
    [Authored] BoxCollider? m_collider;

    /// <summary>For a round table, in place of the box.</summary>
    [Authored] ConvexCollider? m_meshCollider;

    public Renderer? SurfaceRenderer => m_filter;

    public Vector2 Size => m_size;

    public bool IsRound => m_meshCollider != null;

    public override void OnEnable()
    {
        base.OnEnable();
        Apply();
    }

    public override void OnDestroy()
    {
        m_top.Release();
        foreach (var part in m_parts) part.Copy.Release();
    }

    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        data["w"] = m_size.X;
        data["d"] = m_size.Y;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data != null) m_size = new Vector2(data.ReadFloat("w", m_size.X), data.ReadFloat("d", m_size.Y));
        Apply();
    }

    /// <summary>Fills a list with all that makes up the table's body: the top, and every part that stretches with it.</summary>
    public void GetBodyFilters(List<MeshRenderer> into)
    {
        into.Clear();
        if (m_filter != null) into.Add(m_filter);
        foreach (var part in m_parts)
        {
            if (!part.Rigid && part.Filter != null) into.Add(part.Filter);
        }
    }
}
