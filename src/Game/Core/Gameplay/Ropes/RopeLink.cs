namespace Core.Gameplay;

/// <summary>How firmly the links of a rope hold together.</summary>
/// <param name="Spring">Force per unit of stretch.</param>
/// <param name="Damper">Force per unit of speed while stretched.</param>
/// <param name="MaxStretch">The most that two links can separate; 0 for no limit.</param>
/// <param name="BendSpring">Torque per radian that turns a link back to how it was laid out.</param>
/// <param name="IsRigid">The links don't give way at all.</param>
public readonly record struct RopeLink(
    float Spring, float Damper, float MaxStretch = 0, float BendSpring = 0, float BendDamper = 0, bool IsRigid = false);
