using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Bursts on the ground and under a ball, but nothing else can set it off. On sand and water it stays whole.</summary>
public sealed class Pumpkin : Obstacle
{
    /// <summary>Otherwise it lands whole, lies there for a moment and fades away.</summary>
    [Authored] bool m_burstsOnFloor = true;

    [Authored] float m_floorRestSeconds = 0.8f;
    [Authored] float m_floorFadeSeconds = 0.6f;

    public override ObstacleType Type => ObstacleType.Pumpkin;

    public override bool DetonatesOnGround => m_burstsOnFloor;

    public override bool DetonatesOnNonBallImpact => false;

    public override bool ExplosionVfxPlaysOut => true;

    public override bool SandKeepsWhole(SandGround sand) => true;

    public override bool EnterWater(float impactSpeed, bool breakOnImpact, bool detonateExploders) =>
        base.EnterWater(impactSpeed, breakOnImpact: false, detonateExploders: false);

    protected override void OnLandedWholeOnFloor(float impactSpeed) => RetireOnFloorAsync().Forget();

    async Promise RetireOnFloorAsync()
    {
        string? session = CurrentAttempt.Id;
        await Promise.Wait(m_floorRestSeconds);
        if (this == null || session != CurrentAttempt.Id) return;
        EndSandCollisions();
        var fader = new BrokenPieceFader();
        if (RendererRoot != null) fader.AddHierarchy(RendererRoot, writeDepth: true);
        for (float elapsed = 0; elapsed < m_floorFadeSeconds;)
        {
            await Promise.Yield();
            if (this == null) return;
            elapsed += Time.Delta;
            fader.SetAlpha(1 - elapsed / m_floorFadeSeconds, ObstacleBreakSettings.Current.ShadowCutoffAlpha);
        }

        Owner.Destroy();
    }
}
