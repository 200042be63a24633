using System.Numerics;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Core.Gameplay;

/// <summary>One thing that a level places.</summary>
public sealed class EntityData
{
    /// <summary>The <see cref="Stage"/> of what stands outside of all stages.</summary>
    public const int FixedStage = -1;

    /// <summary>The name of a template of the <see cref="EntityDatabase"/>.</summary>
    public string? Id { get; set; }

    public Vector3 Position { get; set; }

    public Quaternion? Rotation { get; set; }

    public Vector3? Scale { get; set; }

    /// <summary>Settings specific to the entity's kind.</summary>
    public JsonObject? Custom { get; set; }

    /// <summary>1-based; 0 also means the first stage.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public int Stage { get; set; }
}
