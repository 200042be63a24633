using System.Numerics;

namespace Core.Gameplay;

/// <summary>Shows that a toy explodes.</summary>
static class ExplosionVfx
{
    /// <summary>In a row along the toy, which is right for columns.</summary>
    public static void SpawnPerCell(SceneObject? effect, Obstacle toy, float impactSpeed)
    {
        int count = Math.Max(1, (int)MathF.Round(toy.Size.X * toy.Size.Y * toy.Size.Z));
        for (int i = 0; i < count; i++)
            Spawn(effect, toy, toy.Owner.Position + toy.Owner.Up * (i - (count - 1) / 2f), 1, impactSpeed);
    }

    public static void Spawn(SceneObject? effect, Obstacle toy, Vector3 position, float scale, float impactSpeed)
    {
        var shown = toy.ExplosionVfxPlaysOut
            ? Vfx.SpawnTransientFull(effect, position, toy.Owner.Rotation, scale)
            : Vfx.SpawnTransient(effect, position, toy.Owner.Rotation, scale);
        ImpactVfx.Apply(shown, impactSpeed);
    }
}
