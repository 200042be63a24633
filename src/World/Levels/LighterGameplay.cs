using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>An experiment: everything falls a little slower and slides a little further.</summary>
public static class LighterGameplay
{
    const float Gravity = 23 / 24f, Friction = 0.85f;

    static Vector3? s_defaultGravity;

    public static bool Enabled => Config.Get("lighter_gameplay_01", false);

    /// <summary>In the lighter game blasts throw things higher.</summary>
    public static float UpwardsFactor => Enabled ? 1.8f : 1;

    /// <summary>Sets gravity, and the grip of a level's tables.</summary>
    public static void Apply(Level level, PhysicsMaterial? table, ref PhysicsMaterial? lighterTable)
    {
        s_defaultGravity ??= Physics.Gravity;
        bool isLighter = Enabled;
        Physics.Gravity = s_defaultGravity.Value * (isLighter ? Gravity : 1);
        if (!isLighter || table == null) return;
        if (lighterTable == null) lighterTable = MakeLighter(table);
        foreach (var collider in level.Owner.GetAllBelow<Collider>(includeInactive: true))
        {
            if (collider.Material == table) collider.Material = lighterTable;
        }
    }

    static PhysicsMaterial MakeLighter(PhysicsMaterial material)
    {
        var lighter = PhysicsMaterial.Create<PhysicsMaterial>(material.Name + "_Lighter");
        lighter.DynamicFriction = material.DynamicFriction * Friction;
        lighter.StaticFriction = material.StaticFriction * Friction;
        lighter.Bounciness = material.Bounciness;
        lighter.FrictionRule = material.FrictionRule;
        lighter.BounceRule = material.BounceRule;
        return lighter;
    }
}
