using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Reads and writes level documents, and builds levels from them.</summary>
public static class LevelSerializer
{
    static readonly JsonSerializerOptions s_options = CreateOptions();
    static readonly Dictionary<string, Entity> s_noEntities = [];

    static readonly Dictionary<(LevelDifficulty, string), string> s_skins = new()
    {
        [(LevelDifficulty.Hard, "Table_Rect")] = "Table_Rect_Hard",
        [(LevelDifficulty.Hard, "Table_Round")] = "Table_Round_Hard",
        [(LevelDifficulty.Hard, "Table_Sliding")] = "Table_Sliding_Hard",
        [(LevelDifficulty.Hard, "Table_Turning")] = "Table_Turning_Hard",
        [(LevelDifficulty.SuperHard, "Table_Rect")] = "Table_Rect_SuperHard",
        [(LevelDifficulty.SuperHard, "Table_Round")] = "Table_Round_SuperHard",
        [(LevelDifficulty.SuperHard, "Table_Sliding")] = "Table_Sliding_SuperHard",
        [(LevelDifficulty.SuperHard, "Table_Turning")] = "Table_Turning_SuperHard",
    };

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

    /// <summary>The template for an id, in the difficulty's variant if it has one.</summary>
    public static Entity? Resolve(EntityDatabase database, string id, LevelDifficulty difficulty) =>
        s_skins.TryGetValue((difficulty, id), out string? skin) && database.TryGet(skin, out var skinned)
            ? skinned
            : database.Get(id);

    /// <summary>Builds the level below a node. On failure the unfinished level is destroyed.</summary>
    /// <param name="fullyReconstructed">False if anything that the document names could not be built.</param>
    /// <param name="remapId">Gives the id to build in place of each one.</param>
    public static Level? Build(LevelData? data, SceneObject parent, EntityDatabase? database, out bool fullyReconstructed,
        Func<string, string>? remapId = null)
    {
        fullyReconstructed = data != null && database != null;
        if (!fullyReconstructed) return null;
        var root = new SceneObject("Level", parent);
        try
        {
            var level = root.Add<Level>();
            CopyHeader(data!, level);
            if (data!.Entities == null) return level;
            var stages = CreateStages(data.Entities, level);
            var built = new List<Entity>(data.Entities.Count);
            foreach (var record in data.Entities)
            {
                if (string.IsNullOrEmpty(record?.Id)) continue;
                var template = FindTemplate(database!, record.Id, remapId, level.ArenaDifficulty);
                if (template == null) fullyReconstructed = false;
                else built.Add(Place(template, record, ParentOf(record, stages, level)));
            }

            var byId = MapIds(built);
            foreach (var entity in built) entity.PostDeserialize(byId);
            Physics.SyncPlaces();
            level.ApplySpawnStabilization();
            return level;
        }
        catch
        {
            root.SetActive(false);
            root.Destroy();
            throw;
        }
    }

    static void CopyHeader(LevelData data, Level level)
    {
        level.ContentHash = data.ContentHash;
        level.MoveCount = ApplicationUtility.IsAndroid && data.AndroidMoveCount >= 1 ? data.AndroidMoveCount : data.MoveCount;
        level.Difficulty = data.Difficulty;
        level.BackgroundIndex = data.BackgroundIndex;
        level.Arena = data.Arena;
        level.StabilizeOnSpawn = data.StabilizeOnSpawn;
        level.PhysicsQuality = PhysicsQualityOverride switch
        {
            LevelPhysicsQualityOverride.High => LevelPhysicsQuality.High,
            LevelPhysicsQualityOverride.Medium => LevelPhysicsQuality.Medium,
            _ => EnforceMediumPhysicsQuality ? LevelPhysicsQuality.Medium : data.PhysicsQuality,
        };
        PhysicsHelpers.LowColliderQuality = level.PhysicsQuality == LevelPhysicsQuality.Medium;
    }

    /// <summary>Creates a root per stage, with the first one active; empty for a single-stage level.</summary>
    static SceneObject[] CreateStages(List<EntityData?> records, Level level)
    {
        int count = 1;
        foreach (var record in records) count = Math.Max(count, record?.Stage ?? 0);
        if (count == 1) return [];
        var roots = new SceneObject[count];
        for (int i = 0; i < count; i++)
        {
            roots[i] = new SceneObject($"Stage_{i + 1}", level.Owner);
            roots[i].SetActive(i == 0);
        }

        level.SetStageRoots(roots);
        return roots;
    }

    static SceneObject ParentOf(EntityData record, SceneObject[] stages, Level level) =>
        stages.Length == 0 || record.Stage == EntityData.FixedStage
            ? level.Owner
            : stages[Math.Clamp(record.Stage, 1, stages.Length) - 1];

    static Entity? FindTemplate(EntityDatabase database, string id, Func<string, string>? remapId, LevelDifficulty difficulty)
    {
        string buildId = remapId != null ? remapId(id) : id;
        var template = Resolve(database, buildId, difficulty);
        if (template != null) return template;
        Log.Warning(
            $"[LevelSerializer] Unknown entity id '{buildId}'{(buildId == id ? "" : $" (swapped from '{id}')")}, skipping");
        return null;
    }

    /// <summary>The clone is activated last, so that its callbacks see its final position and settings.</summary>
    static Entity Place(Entity template, EntityData record, SceneObject parent)
    {
        var rotation = record.Rotation ?? Quaternion.Identity;
        if (rotation == default) rotation = Quaternion.Identity;
        template.Owner.SetActive(false);
        var entity = template.Clone(parent);
        entity.Owner.LocalPosition = record.Position;
        entity.Owner.LocalRotation = Quaternion.Normalize(rotation);
        entity.Owner.LocalScale = record.Scale ?? Vector3.One;
        if (record.Custom != null) entity.ReadCustomData(record.Custom);
        entity.Owner.SetActive(true);
        return entity;
    }

    static Dictionary<string, Entity> MapIds(List<Entity> entities)
    {
        Dictionary<string, Entity>? byId = null;
        foreach (var entity in entities)
        {
            if (entity.InstanceId.Length == 0) continue;
            if (!(byId ??= []).TryAdd(entity.InstanceId, entity))
                Log.Error(
                    $"[LevelSerializer] Duplicate instance id '{entity.InstanceId}' — references may bind to the wrong entity.");
        }

        return byId ?? s_noEntities;
    }
}

/// <summary>What a level asks of the physics.</summary>
public enum LevelPhysicsQuality
{
    High = 0,
    Medium = 1,
}

/// <summary>A developer's choice of the physics quality of all levels.</summary>
public enum LevelPhysicsQualityOverride
{
    None = 0,
    High = 1,
    Medium = 2,
}
