/*
 * Lets each booster of the catalog put its visuals on one temporary stage, keeps them in front of
 * the camera for a number of frames, then takes everything down. RunAsync raises the cannon
 * variants, fills the stage through FillStage and ticks it once a frame. Teardown lies in the
 * stage's disposal and a finally block, so it also runs if a step throws.
 */
using Core.Gameplay;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Boosters;

/// <summary>Shows all boosters once behind the loading screen, so that their first use in play causes no hitch.</summary>
/// <param name="distance">From the camera to the stage.</param>
/// <param name="drift">The stage moves that far each frame, as trails and exhausts only show when they do.</param>
sealed class BoosterWarmUp(IReadOnlyList<Booster> catalog, int frames, float distance, float drift)
{
    const string Tag = "[BoosterWarmup]";

    public async Promise RunAsync(Camera camera, Scene? scene, int playerLevel)
    {
        var variants = CannonVariants.Instance;
        var buttons = Scenes.FindComponents<BoosterButton>(includeInactive: true);
        var (startTime, startFrame) = (Time.SinceStart, Time.Frame);
        try
        {
            // Disposed at the end of the try block, thus before the finally block: lent objects
            // get their old state back before buttons and cannon variants end their warm-up.
            using var stage = new BoosterWarmupStage(camera, distance, drift, scene);
            int turrets = variants != null ? variants.BeginWarmUp() : 0;
            Log.Message($"{Tag} Stage up {distance:0.#} units in front of '{camera.Owner.Name}' "
                + $"for {frames} frames: {turrets} turrets raised on the cannon rig"
                + (variants == null ? " (no CannonVariants in the scene)." : "."));
            FillStage(stage, buttons, playerLevel);
            for (int i = 0; i < frames; i++)
            {
                // Yields first, so the filled stage gets a frame at its starting position before
                // it drifts.
                await Promise.Yield();
                stage.Tick();
            }
        }
        finally
        {
            // Buttons can be destroyed during the awaited frames, hence the filter.
            foreach (var button in buttons.Where(static button => button != null)) button.EndWarmUp();
            if (variants != null) variants.EndWarmUp();
            Log.Message($"{Tag} Stage down after {Time.Frame - startFrame} frames / "
                + $"{(Time.SinceStart - startTime) * 1000:0} ms — turrets, screens and copies put back / destroyed.");
        }
    }

    void FillStage(BoosterWarmupStage stage, List<BoosterButton> buttons, int playerLevel)
    {
        if (catalog.Count == 0)
            Log.Warning($"{Tag} The booster catalog is empty — only the cannon rig and the HUD screens are warmed.");
        foreach (var booster in catalog) Show(booster, stage, playerLevel);
        foreach (var button in buttons) button.BeginWarmUp();
        Log.Message($"{Tag}   HUD: {buttons.Count} booster buttons showing their screen + glow. On stage: {stage.Summary}.");
    }

    static void Show(Booster booster, BoosterWarmupStage stage, int playerLevel)
    {
        // The stage only keeps running totals, so this booster's share is the difference: 3 copies
        // before and 5 after log 2.
        var (copies, systems, lent) = (stage.Copies, stage.ParticleSystems, stage.Lent);
        try
        {
            booster.WarmUp(stage);
        }
        catch (Exception exception)
        {
            // What the booster spawned before it threw stays on the stage until disposal.
            Log.Error($"{Tag}   {booster.Id}: WarmUp threw — its assets are skipped this time.");
            Log.Exception(exception);
            return;
        }

        Log.Message($"{Tag}   {booster.Id}: {stage.Copies - copies} copies, "
            + $"{stage.ParticleSystems - systems} particle systems, {stage.Lent - lent} scene objects"
            + (booster.IsLockedAt(playerLevel) ? " (still locked for this player)." : "."));
    }
}
