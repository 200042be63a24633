using System.Text.Json;
using System.Text.Json.Serialization;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Reads and writes level documents, and builds levels from them.</summary>
public static partial class LevelSerializer
{
    static readonly JsonSerializerOptions s_options = CreateOptions();

    static LevelSerializer() => FreshStart.Add(static () => PhysicsQualityOverride = LevelPhysicsQualityOverride.None);

    public static LevelPhysicsQualityOverride PhysicsQualityOverride { get; set; }

    public static bool EnforceMediumPhysicsQuality =>
        Config.TryGet("enforce_level_medium_physics_quality", out bool enforce) && enforce;

    /// <summary>Null if the text isn't a valid level; the reason is logged.</summary>
    public static LevelData? Deserialize(string? json)
    {
        if (string.IsNullOrEmpty(json)) return null;
        try { return JsonSerializer.Deserialize<LevelData>(json, s_options); }
        catch (Exception e)
        {
            Log.Error("[LevelSerializer] Deserialize failed: " + e.Message);
            return null;
        }
    }

    public static string Serialize(LevelData data) => JsonSerializer.Serialize(data, s_options);

    static JsonSerializerOptions CreateOptions() => new()
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
        Converters = { new VectorJsonConverter(), new QuaternionJsonConverter() },
    };
}
