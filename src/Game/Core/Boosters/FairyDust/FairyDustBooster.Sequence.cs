using System.Numerics;
using Core.Gameplay;
using Engine.Loop;

namespace Core.Boosters;

/// <summary>The show from the use to the last pop. However it ends, toys, wand and cannon are put back.</summary>
public sealed partial class FairyDustBooster
{
    /// <summary>A step times out this many seconds after its expected duration.</summary>
    const float Grace = 1;

    public override async Promise RunSequenceAsync(BallController? cannon)
    {
        var controller = LevelController.Instance;
        var level = controller != null ? controller.CurrentLevel : null;
        if (controller == null || level == null || Choose(level).Count == 0)
        {
            if (level != null) BoosterManager.ShowWarning(NothingToLiftWarning(level, "the booster was consumed with no effect"));
            PutWandAway(cannon);
            return;
        }

        if (cannon != null) cannon.SetCannonVariant(CannonVariant.None);
        var show = new Show(controller, level);
        try
        {
            await PlayAsync(show);
        }
        finally
        {
            PutWandAway(cannon);
            show.End();
        }

        await show.Wait(m_settleSeconds);
    }

    async Promise PlayAsync(Show show)
    {
        var tip = await WaitForCastAsync(show);
        if (!show.Holds) return;
        // Chosen anew: toys may have fallen while the wand swung.
        var items = Choose(show.Level);
        show.Lift.Hold(items, m_lift);
        BeginGlow(show, items);
        if (m_trail.Active) await FlyTrailsAsync(show, items, tip);
        await show.Wait(m_highlightSeconds + (show.Glow != null ? show.Glow.RevealSeconds : 0));
        if (!show.Holds) return;
        await LiftAsync(show);
        await show.Wait(m_holdAtTopSeconds);
        await PopAsync(show, items);
    }

    void BeginGlow(Show show, List<Obstacle> items)
    {
        if (!m_glowEnabled || items.Count == 0) return;
        if (m_glowMaterial != null) items.ForEach(item => ObstacleGlow.Attach(item, m_glowMaterial));
        show.Glow = show.Create<FairyDustGlow>();
        if (show.Glow.Begin(items, m_glow, m_glowParticles, revealOnDemand: m_trail.Active)) return;
        show.Glow.Finish();
        Log.Warning("[FairyDust] No chosen obstacle carries a glow shell.");
    }

    async Promise FlyTrailsAsync(Show show, List<Obstacle> items, Vector3? from)
    {
        for (int i = 0; i < items.Count; i++)
        {
            if (i > 0) await show.Wait(m_trail.Stagger);
            if (!show.Holds) return;
            if (items[i] == null) continue;
            var start = from ?? items[i].Owner.Position;
            var trail = FairyDustHitTrail.Launch(m_trail, start, items[i], show.Level.Owner.Scene, show.SessionId, show.Reveal);
            if (trail != null) show.Trails.Add(trail);
        }

        await show.WaitUntil(show.AllTrailsLanded, m_trail.FlightSeconds + Grace);
    }

    async Promise LiftAsync(Show show)
    {
        show.Lift.Begin(show.Controller.GameplayCamera);
        m_liftFeedback?.Play();
        double releaseAt = m_glow.ReleaseAfterLiftSeconds >= 0 ? Time.Now + m_glow.ReleaseAfterLiftSeconds : double.MaxValue;
        await show.WaitUntil(ReleaseGlowAndCheckLift, m_lift.LiftSeconds + Grace);

        bool ReleaseGlowAndCheckLift()
        {
            if (show.Glow != null && Time.Now >= releaseAt) show.Glow.Release();
            return show.Lift.LiftDone;
        }
    }

    async Promise PopAsync(Show show, List<Obstacle> items)
    {
        for (int i = 0; i < items.Count && show.Holds; i++)
        {
            var item = items[i];
            if (item == null || item.Completed) continue;
            m_popFeedback?.Play();
            item.Vanish(m_popBreakStrength, m_popVfx, m_popVfxPerCell, m_popVfxPerCell ? 1 : PopVfxScale(item), -1);
            if (i < items.Count - 1) await show.Wait(m_popStagger);
        }
    }
}
