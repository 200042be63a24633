using Core.Gameplay;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Boosters;

/// <summary>Shows all boosters once behind the loading screen, so that their first use in play causes no hitch.</summary>
public sealed partial class BoosterManager
{
    const string WarmUpTag = "[BoosterWarmup]";

    [Authored] int m_warmUpFromLevel = 11;
    [Authored] bool m_warmUpFirstAttemptOnly = true;
    [Authored] int m_warmUpFrames = 3;
    [Authored] float m_warmUpStageDistance = 12;

    /// <summary>The stage moves, as trails and exhausts only show when they do.</summary>
    [Authored] float m_warmUpDriftPerFrame = 0.25f;

    public static bool LevelWarmUpEnabled => Config.Get("booster_level_warmup_enabled", false);

    public bool WarmingUp { get; private set; }

    public bool ShouldWarmUp(int level, int attemptNumber) =>
        LevelWarmUpEnabled && m_warmUpFromLevel >= 1 && level >= m_warmUpFromLevel
        && (attemptNumber < 2 || !m_warmUpFirstAttemptOnly);

    public void PrewarmFor(int playerLevel)
    {
        if (!LevelWarmUpEnabled) return;
        foreach (var booster in m_catalog)
        {
            if (!booster.IsLockedAt(playerLevel)) booster.Prewarm();
        }
    }

    public async Promise WarmUpAsync(Camera? camera, Scene? scene)
    {
        if (camera == null || WarmingUp) return;
        WarmingUp = true;
        var variants = CannonVariants.Instance;
        var buttons = Scenes.FindComponents<BoosterButton>(includeInactive: true);
        int frames = Math.Max(m_warmUpFrames, 1);
        var (startTime, startFrame) = (Time.SinceStart, Time.Frame);
        try
        {
            using var stage = new BoosterWarmupStage(camera, m_warmUpStageDistance, m_warmUpDriftPerFrame, scene);
            int turrets = variants != null ? variants.BeginWarmUp() : 0;
            Log.Message($"{WarmUpTag} Stage up {m_warmUpStageDistance:0.#} units in front of '{camera.Owner.Name}' "
                + $"for {frames} frames: {turrets} turrets raised on the cannon rig"
                + (variants == null ? " (no CannonVariants in the scene)." : "."));
            FillStage(stage, buttons);
            for (int i = 0; i < frames; i++)
            {
                await Promise.Yield();
                stage.Tick();
            }
        }
        finally
        {
            foreach (var button in buttons.Where(static button => button != null)) button.EndWarmUp();
            if (variants != null) variants.EndWarmUp();
            WarmingUp = false;
            Log.Message($"{WarmUpTag} Stage down after {Time.Frame - startFrame} frames / "
                + $"{(Time.SinceStart - startTime) * 1000:0} ms — turrets, screens and copies put back / destroyed.");
        }
    }

    void FillStage(BoosterWarmupStage stage, List<BoosterButton> buttons)
    {
        if (m_catalog.Length == 0)
            Log.Warning($"{WarmUpTag} The booster catalog is empty — only the cannon rig and the HUD screens are warmed.");
        foreach (var booster in m_catalog) WarmUp(booster, stage);
        foreach (var button in buttons) button.BeginWarmUp();
        Log.Message(
            $"{WarmUpTag}   HUD: {buttons.Count} booster buttons showing their screen + glow. On stage: {stage.Summary}.");
    }

    static void WarmUp(Booster booster, BoosterWarmupStage stage)
    {
        var (copies, systems, lent) = (stage.Copies, stage.ParticleSystems, stage.Lent);
        try
        {
            booster.WarmUp(stage);
        }
        catch (Exception exception)
        {
            Log.Error($"{WarmUpTag}   {booster.Id}: WarmUp threw — its assets are skipped this time.");
            Log.Exception(exception);
            return;
        }

        Log.Message($"{WarmUpTag}   {booster.Id}: {stage.Copies - copies} copies, "
            + $"{stage.ParticleSystems - systems} particle systems, {stage.Lent - lent} scene objects"
            + (booster.IsLockedAt(PlayerLevel) ? " (still locked for this player)." : "."));
    }
}
