using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Shows short effects anywhere in the level, and takes them away again.</summary>
public static class Vfx
{
    const float ShortLife = 1;

    /// <summary>As a lifetime: until the effect's slowest system has finished.</summary>
    const float UntilDone = 0;

    static readonly List<SceneObject> s_active = [];
    static readonly List<ParticleSystem> s_systems = [];

    /// <summary>Shown for a second.</summary>
    public static SceneObject? SpawnTransient(SceneObject? template, Vector3 position, Quaternion rotation, float scale = 1) =>
        Spawn(template, position, rotation, null, ShortLife, false, scale);

    /// <summary>Shown until its last particle is gone.</summary>
    public static SceneObject? SpawnTransientFull(
        SceneObject? template, Vector3 position, Quaternion rotation, float scale = 1) =>
        Spawn(template, position, rotation, null, UntilDone, false, scale);

    /// <summary>
    /// Destroyed with the parent but not moved by it: an effect whose particles would follow is left unparented.
    /// </summary>
    public static void SpawnTransientFull(SceneObject? template, Vector3 position, Quaternion rotation, SceneObject? parent) =>
        Spawn(template, position, rotation, parent, UntilDone, false, 1);

    /// <summary>Follows the parent.</summary>
    public static void SpawnTransientFullAttached(
        SceneObject? template, Vector3 position, Quaternion rotation, SceneObject? parent) =>
        Spawn(template, position, rotation, parent, UntilDone, true, 1);

    public static SceneObject? Spawn(
        SceneObject? template, Vector3 position, Quaternion rotation, SceneObject? parent, float lifetime,
        bool attach, float scale)
    {
        if (template == null) return null;
        var effect = template.Clone(position, rotation);
        if (!Mathx.Approximately(scale, 1)) effect.LocalScale *= scale;
        s_systems.Clear();
        effect.GetAllBelow(s_systems, includeInactive: true);
        if (parent != null && (attach || AllLiveInWorld()))
        {
            effect.SetParent(parent);
            effect.SiblingIndex = 0;
        }
        else if (LevelInPlay.Current != null && LevelInPlay.Current.Owner.Scene is { } scene && scene != effect.Scene)
        {
            Scenes.Move(effect, scene);
        }

        s_active.Add(effect);
        DestroyAfterAsync(effect, lifetime > 0 ? lifetime : LongestPlay()).Forget();
        return effect;
    }

    /// <summary>Removes all effects, when an attempt starts or ends.</summary>
    public static void ClearAll()
    {
        foreach (var effect in s_active)
        {
            if (effect != null) effect.Destroy();
        }

        s_active.Clear();
    }

    public static async Promise DestroyAfterAsync(SceneObject effect, float lifetime)
    {
        await Promise.Wait(lifetime);
        s_active.Remove(effect);
        if (effect != null) effect.Destroy();
    }

    static bool AllLiveInWorld()
    {
        foreach (var system in s_systems)
        {
            if (system.Effect != null && system.Effect.Space != ParticleSpace.World) return false;
        }

        return true;
    }

    static float LongestPlay()
    {
        float longest = ShortLife;
        foreach (var system in s_systems)
        {
            var effect = system.Effect;
            if (effect != null) longest = MathF.Max(longest, effect.Duration + Most(effect.Delay) + Most(effect.Lifetime));
        }

        return longest;
    }

    static float Most(MinMaxCurve value) => MathF.Max(value.Evaluate(0, 0), value.Evaluate(0, 1));
}
