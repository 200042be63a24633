using System.Numerics;

namespace Core.Gameplay;

/// <summary>A toy that explodes is gone at once.</summary>
public partial class Obstacle
{
    /// <summary>Minimum delay in seconds, so that a toy never explodes inside the blast that triggers it.</summary>
    const float LeastDelay = 0.01f;

    /// <summary>Shown when the toy explodes, once for each cell.</summary>
    [Authored] SceneObject? m_explosionEffect;

    /// <summary>The effect takes as long as it needs, instead of a second.</summary>
    protected virtual bool ExplosionVfxPlaysOut => false;

    /// <param name="strength">Of the feedback, from 0 to 1.</param>
    /// <param name="impactSpeed">Of what set it off; -1 if nothing hit it.</param>
    public virtual void Explode(float strength, float impactSpeed) => Vanish(strength, null, true, 1, impactSpeed);

    /// <summary>Removes the toy with an effect; not while its stage waits.</summary>
    /// <param name="effect">In place of the toy's own.</param>
    /// <param name="effectPerCell">One for each cell, or one in the middle.</param>
    /// <inheritdoc cref="Explode"/>
    public void Vanish(float strength, SceneObject? effect, bool effectPerCell, float effectScale, float impactSpeed)
    {
        if (!IsFrozenForStageSlide) DetonateVisual(strength, effect, effectPerCell, effectScale, impactSpeed);
    }

    /// <summary>Sets an explosive toy off after a while, if the attempt still runs and the toy still stands.</summary>
    public static async Promise WaitAndTriggerAsync(Obstacle obstacle, float delay)
    {
        string? session = LevelController.SessionId;
        await Promise.Wait(delay);
        if (session == LevelController.SessionId && obstacle != null && !obstacle.Completed) obstacle.Explode(1, -1);
    }

    /// <summary>A blast reaches a toy that may explode, too.</summary>
    /// <param name="range">Whatever is further away stays whole.</param>
    /// <param name="speed">How fast the fire gets there.</param>
    private protected void SetOff(Obstacle? other, Vector3 center, float range, float speed)
    {
        if (other == null || other == this || !other.m_explodes || other.m_completed) return;
        float distance = Vector3.Distance(center, other.Owner.Position);
        if (distance <= range) WaitAndTriggerAsync(other, MathF.Max(distance / MathF.Max(speed, 0.01f), LeastDelay)).Forget();
    }

    void DetonateVisual(float strength, SceneObject? effect, bool effectPerCell, float effectScale, float impactSpeed)
    {
        if (m_common != null) m_common.ExplodeFeedback?.Play(strength);
        if (effect == null) effect = m_explosionEffect;
        if (effectPerCell) SpawnExplosionPerCell(effect, impactSpeed);
        else SpawnExplosion(effect, Owner.Position, effectScale, impactSpeed);
        Complete();
        foreach (var collider in CollidersBelow(includeInactive: true)) collider.Enabled = false;
        LeaveNeighbours();
        Owner.Destroy();
    }

    private protected void ShowExplosion(float impactSpeed) => SpawnExplosionPerCell(m_explosionEffect, impactSpeed);

    /// <summary>In a row along the toy, which is right for columns.</summary>
    void SpawnExplosionPerCell(SceneObject? effect, float impactSpeed)
    {
        int count = Math.Max(1, (int)MathF.Round(m_size.X * m_size.Y * m_size.Z));
        for (int i = 0; i < count; i++)
            SpawnExplosion(effect, Owner.Position + Owner.Up * (i - (count - 1) / 2f), 1, impactSpeed);
    }

    void SpawnExplosion(SceneObject? effect, Vector3 position, float scale, float impactSpeed)
    {
        var shown = ExplosionVfxPlaysOut
            ? Vfx.SpawnTransientFull(effect, position, Owner.Rotation, scale)
            : Vfx.SpawnTransient(effect, position, Owner.Rotation, scale);
        ImpactVfx.Apply(shown, impactSpeed);
    }
}
