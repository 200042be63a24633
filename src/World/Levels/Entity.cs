using System.Text.Json;
using System.Text.Json.Nodes;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// The base of everything that a level places. A kind keeps its own settings in the custom data of its record, and
/// entities that need each other, such as a rope and what hangs on it, find each other by their instance ids.
/// </summary>
public abstract class Entity : Component
{
    const string InstanceIdJsonKey = "uid";
    const string IdChars = "abcdefghijklmnopqrstuvwxyz0123456789";
    const int IdLength = 4;

    [Authored] string m_instanceId = "";

    /// <summary>The id in the level's file, not that of the engine's object. Assigned on demand; empty until then.</summary>
    public new string InstanceId => m_instanceId;

    /// <summary>What the camera has to show besides toys and tables; empty for most kinds.</summary>
    public virtual Bounds Reach => Bounds.Empty;

    /// <summary>A ball set it swinging, and it is on its way to toys that stand still.</summary>
    public virtual bool WillHitToys => false;

    public string GetOrCreateId()
    {
        if (m_instanceId.Length > 0) return m_instanceId;
        Span<char> id = stackalloc char[IdLength];
        foreach (ref char letter in id) letter = IdChars[Rng.Shared.Below(IdChars.Length)];
        return m_instanceId = new string(id);
    }

    /// <summary>Writes this entity's settings into the level's record. Overrides call the base first.</summary>
    public virtual void WriteCustomData(JsonObject data)
    {
        if (m_instanceId.Length > 0) data[InstanceIdJsonKey] = m_instanceId;
    }

    /// <summary>
    /// Reads the level's record, before the entity is first active. Missing keys and values of the wrong type keep the template's
    /// values (see <see cref="CustomData"/>). Overrides call the base first.
    /// </summary>
    public virtual void ReadCustomData(JsonObject? data)
    {
        if (data?[InstanceIdJsonKey] is JsonValue id && id.GetValueKind() == JsonValueKind.String)
            m_instanceId = id.GetValue<string>();
    }

    /// <summary>Adds the ids of all entities this one refers to, making them if need be. Asked before writing a level.</summary>
    public virtual void CollectReferencedIds(ISet<string> required) { }

    /// <summary>Called once all entities of the level exist: the time to find those that this one refers to.</summary>
    public virtual void PostDeserialize(IReadOnlyDictionary<string, Entity> entitiesById) { }
}
