/*
 * Scales gravity to 23/24 and swaps the current level's table material for one with 0.85 of the
 * friction when the experiment is on. The default gravity is shared by all instances, while the
 * lighter material is made once and kept.
 */
using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Sets gravity and the tables' grip for the experiment with lighter levels.</summary>
public sealed partial class LevelController
{
    const float LighterGravity = 23 / 24f;
    const float LighterFriction = 0.85f;

    static Vector3? s_defaultGravity;

    [Authored] PhysicsMaterial? m_tableMaterial;
    [Authored] PhysicsMaterial? m_lighterTableMaterial;

    void ApplyLighterGameplay()
    {
        // Captured only once, because scaling the already scaled value would make gravity weaker
        // with each call.
        s_defaultGravity ??= Physics.Gravity;
        bool isLighter = LighterGameplay.Enabled;
        Physics.Gravity = s_defaultGravity.Value * (isLighter ? LighterGravity : 1);
        // Gravity is already back at its default here when the experiment is off.
        if (!isLighter || m_tableMaterial == null || m_currentLevel == null) return;
        if (m_lighterTableMaterial == null) m_lighterTableMaterial = MakeLighter(m_tableMaterial);
        foreach (var collider in m_currentLevel.Owner.GetAllBelow<Collider>(includeInactive: true))
        {
            // Colliders with another material keep their grip.
            if (collider.Material == m_tableMaterial) collider.Material = m_lighterTableMaterial;
        }
    }

    static PhysicsMaterial MakeLighter(PhysicsMaterial material)
    {
        var lighter = PhysicsMaterial.Create<PhysicsMaterial>(material.Name + "_Lighter");
        lighter.DynamicFriction = material.DynamicFriction * LighterFriction;
        lighter.StaticFriction = material.StaticFriction * LighterFriction;
        lighter.Bounciness = material.Bounciness;
        lighter.FrictionRule = material.FrictionRule;
        lighter.BounceRule = material.BounceRule;
        return lighter;
    }
}
