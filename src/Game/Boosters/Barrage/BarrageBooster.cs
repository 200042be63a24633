using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Foundation.Feedbacks;

namespace Core.Boosters;

/// <summary>Barrage: before the first shot, bombs fly in from off screen, stick to the toys and blow them apart.</summary>
public sealed class BarrageBooster : Booster
{
    /// <summary>The fan that bombs come from, in degrees from the camera's right towards its up.</summary>
    const float LeftAngle = 160, RightAngle = 20;

    /// <summary>
    /// The golden ratio's fraction: its multiples spread evenly, so neighbouring bombs start at different distances.
    /// </summary>
    const float GoldenShare = 0.6180339f;

    const float ScreenMargin = 0.02f;
    const int MaxStepsOffScreen = 16;

    [Authored] SceneObject? m_bombPrefab;
    [Authored] int m_count = 5;
    [Authored] BarrageBombSettings m_bomb = new();
    [Authored] float m_minSpawnDistance = 3;
    [Authored] float m_maxSpawnDistance = 8;

    /// <summary>How far behind the muzzle bombs appear.</summary>
    [Authored] float m_spawnBackOffset = 1;

    [Authored] float m_throwSpeed = 135;
    [Authored] float m_launchStagger = 0.08f;
    [Authored] Feedback? m_throwFeedback;
    [Authored] float m_edgeInsetSides = 1;
    [Authored] float m_edgeInsetTop = 1;
    [Authored] float m_edgeInsetBottom = 1;
    [Authored] float m_minSeparation = 2;

    /// <summary>Explosive toys are left to the player if there are enough others.</summary>
    [Authored] bool m_deprioritiseExploders = true;

    /// <summary>Seconds from the last blast until the player may shoot.</summary>
    [Authored] float m_settleSeconds = 0.6f;

    public override bool IsPreLevel => true;

    public override void WarmUp(BoosterWarmupStage stage)
    {
        stage.Spawn(m_bombPrefab);
        stage.SpawnEffect(m_bomb.ImpactVfx);
        stage.SpawnEffect(m_bomb.ExplosionVfx);
    }

    public override async Promise RunAtLevelStartAsync(BallController? cannon)
    {
        var controller = LevelController.Instance;
        if (controller == null || m_bombPrefab == null || m_count <= 0) return;
        var (level, camera, session) = (controller.CurrentLevel, controller.GameplayCamera, LevelController.SessionId);
        if (level == null || camera == null) return;
        var targets = PickTargets(level, camera);
        if (targets.Count == 0) return;

        var muzzle = (cannon != null && cannon.BallSpawnPosition != null ? cannon.BallSpawnPosition : camera.Owner).Position;
        var bombs = new List<BarrageBomb>(targets.Count);
        for (int i = 0; i < targets.Count; i++)
        {
            var bomb = CreateBomb(m_bombPrefab, SpawnPoint(camera, muzzle, i, targets.Count), controller.Owner.Scene);
            if (bomb == null) continue;
            bomb.Launch(cannon, targets[i], m_throwSpeed, session, m_bomb);
            m_throwFeedback?.Play();
            bombs.Add(bomb);
            if (m_launchStagger > 0 && i < targets.Count - 1) await Promise.Wait(m_launchStagger);
            if (session != LevelController.SessionId || camera == null) return;
        }

        await WaitForBlastsAsync(bombs, session);
    }

    /// <summary>Left targets get their bombs from the left, right ones from the right; always from off screen.</summary>
    public Vector3 SpawnPoint(Camera camera, Vector3 muzzle, int index, int total)
    {
        float share = total > 1 ? Math.Clamp(index / (total - 1f), 0, 1) : 0.5f;
        var (sin, cos) = MathF.SinCos(float.Lerp(LeftAngle, RightAngle, share) * Angles.ToRadians);
        var direction = camera.Owner.Right * cos + camera.Owner.Up * sin;
        float distance = float.Lerp(m_minSpawnDistance, m_maxSpawnDistance, index * GoldenShare % 1);
        var point = muzzle + direction * distance - camera.Owner.Forward * m_spawnBackOffset;
        for (int step = 0; step < MaxStepsOffScreen && IsOnScreen(camera, point); step++) point += direction;
        return point;
    }

    static bool IsOnScreen(Camera camera, Vector3 point) => camera.WorldToViewport(point)
        is { X: > -ScreenMargin and < 1 + ScreenMargin, Y: > -ScreenMargin and < 1 + ScreenMargin, Z: > 0 };

    static bool AnyAlive(List<BarrageBomb> bombs) => bombs.Exists(static bomb => bomb != null);

    static BarrageBomb? CreateBomb(SceneObject template, Vector3 position, Scene? scene)
    {
        var copy = template.Clone(position, Quaternion.Identity);
        if (scene != null) Scenes.Move(copy, scene);
        if (!copy.TryGet<BarrageBomb>(out var bomb)) copy.Destroy();
        return bomb;
    }

    /// <summary>From left to right.</summary>
    List<Vector3> PickTargets(Level level, Camera camera)
    {
        level.ReleaseSpawnStabilization();
        var targets = BarrageTargeting.Pick(
            level, camera, m_count, m_edgeInsetSides, m_edgeInsetTop, m_edgeInsetBottom, m_minSeparation, m_deprioritiseExploders);
        if (targets.Count == 0)
        {
            Log.Warning($"[Barrage] No visible front-facing target found on '{level.Owner.Name}' "
                + "— the booster was consumed with no effect.");
        }

        targets.Sort(static (a, b) => a.X.CompareTo(b.X));
        return targets;
    }

    async Promise WaitForBlastsAsync(List<BarrageBomb> bombs, string? session)
    {
        double deadline = Time.Now + m_bomb.MaxFlightSeconds + m_bomb.FuseSeconds + m_launchStagger * bombs.Count + 1;
        while (Time.Now <= deadline && AnyAlive(bombs))
        {
            await Promise.Yield();
            if (session != LevelController.SessionId) return;
        }

        foreach (var bomb in bombs.Where(static bomb => bomb != null)) bomb.Owner.Destroy();
        if (m_settleSeconds > 0) await Promise.Wait(m_settleSeconds);
    }
}
