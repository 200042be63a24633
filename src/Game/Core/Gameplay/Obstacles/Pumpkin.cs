namespace Core.Gameplay;

/// <summary>Bursts on the ground and under a ball, but nothing else can set it off. On sand and water it stays whole.</summary>
public sealed class Pumpkin : Obstacle
{
    public override ObstacleType Type => ObstacleType.Pumpkin;

    public override bool DetonatesOnNonBallImpact => false;

    protected override bool ExplosionVfxPlaysOut => true;

    public override bool SandKeepsWhole(SandGround sand) => true;

    public override bool EnterWater(float impactSpeed, bool breakOnImpact, bool detonateExploders) =>
        base.EnterWater(impactSpeed, breakOnImpact: false, detonateExploders: false);
}
