using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>
/// A rope that a level hangs up: between two points beside it, or from other things of the level, which it then follows.
/// </summary>
public sealed class TwoEndRope : Entity
{
    /// <summary>Switched off in the template: it is built once it is known what it hangs from.</summary>
    [Authored] Rope m_rope = null!;

    /// <summary>Shown only if the rope hangs from it.</summary>
    [Authored] SceneObject m_anchorA = null!;

    [Authored] SceneObject m_anchorB = null!;

    /// <summary>How much longer the rope is than the distance between its ends.</summary>
    [Authored] float m_extraLength;

    [Authored] Entity? m_attachEntityA;
    [Authored] Entity? m_attachEntityB;

    /// <summary>
    /// Where the rope holds the entity's body: an offset from its position, in world axes when the level begins.
    /// </summary>
    [Authored] Vector3 m_attachOffsetA;

    [Authored] Vector3 m_attachOffsetB;

    /// <summary>The end begins at its anchor and falls.</summary>
    [Authored] bool m_freeEndA;

    [Authored] bool m_freeEndB;

    string? m_pendingIdA;
    string? m_pendingIdB;

    /// <summary>Whatever hung on it is gone.</summary>
    internal bool HasLostLoad => m_rope.HasLostLoad;

    public override void OnStart()
    {
        ApplyDynamicEnd(0, m_attachEntityA, m_attachOffsetA);
        ApplyDynamicEnd(1, m_attachEntityB, m_attachOffsetB);
        m_rope.SetFreeEnd(0, m_freeEndA);
        m_rope.SetFreeEnd(1, m_freeEndB);
        m_anchorA.SetActive(m_attachEntityA == null && !m_freeEndA);
        m_anchorB.SetActive(m_attachEntityB == null && !m_freeEndB);
        m_rope.ExtraLength = m_extraLength;
        m_rope.Enabled = true;
    }

    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        data["a"] = m_anchorA.LocalPosition.ToJson();
        data["b"] = m_anchorB.LocalPosition.ToJson();
        if (m_extraLength != 0) data["extraLen"] = m_extraLength;
        WriteEnd(data, "a", m_attachEntityA, m_attachOffsetA);
        WriteEnd(data, "b", m_attachEntityB, m_attachOffsetB);
        if (m_freeEndA) data["aFree"] = true;
        if (m_freeEndB) data["bFree"] = true;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_anchorA.LocalPosition = data.ReadVector("a", m_anchorA.LocalPosition);
        m_anchorB.LocalPosition = data.ReadVector("b", m_anchorB.LocalPosition);
        m_extraLength = data.ReadFloat("extraLen", 0);
        (m_pendingIdA, m_pendingIdB) = (data.ReadText("aId"), data.ReadText("bId"));
        if (data["aOff"] is JsonObject) m_attachOffsetA = data.ReadVector("aOff", default);
        if (data["bOff"] is JsonObject) m_attachOffsetB = data.ReadVector("bOff", default);
        m_freeEndA = data.ReadBool("aFree", m_freeEndA);
        m_freeEndB = data.ReadBool("bFree", m_freeEndB);
    }

    public override void CollectReferencedIds(ISet<string> required)
    {
        base.CollectReferencedIds(required);
        if (m_attachEntityA != null) required.Add(m_attachEntityA.GetOrCreateId());
        if (m_attachEntityB != null) required.Add(m_attachEntityB.GetOrCreateId());
    }

    public override void PostDeserialize(IReadOnlyDictionary<string, Entity> entitiesById)
    {
        base.PostDeserialize(entitiesById);
        Resolve(m_pendingIdA, entitiesById, "A", ref m_attachEntityA);
        Resolve(m_pendingIdB, entitiesById, "B", ref m_attachEntityB);
    }

    static void WriteEnd(JsonObject data, string end, Entity? entity, Vector3 offset)
    {
        if (entity == null) return;
        data[end + "Id"] = entity.GetOrCreateId();
        if (offset.LengthSquared() >= 1e-10f) data[end + "Off"] = offset.ToJson();
    }

    static void Resolve(string? id, IReadOnlyDictionary<string, Entity> entitiesById, string endName, ref Entity? entity)
    {
        if (string.IsNullOrEmpty(id)) return;
        if (entitiesById.TryGetValue(id, out var found)) entity = found;
        else Log.Error($"[TwoEndRope] No entity with instance id '{id}' for end {endName} — falling back to the static anchor.");
    }

    void ApplyDynamicEnd(int end, Entity? target, Vector3 offset)
    {
        if (target == null) return;
        var body = target.Owner.GetBelow<Rigidbody>();
        if (body != null) m_rope.SetDynamicEnd(end, body, offset);
        else Log.Error($"[TwoEndRope] '{target.Owner.Name}' has no rigid body that end {(end == 0 ? "A" : "B")} "
            + $"of '{Owner.Name}' could be attached to.");
    }
}
