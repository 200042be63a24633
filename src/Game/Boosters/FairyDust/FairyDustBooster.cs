using System.Numerics;
using Core.Gameplay;
using Core.Texts;
using Engine.Animation;
using Engine.Drawing;
using Engine.Loop;
using Foundation.Feedbacks;

namespace Core.Boosters;

/// <summary>Magic Wand: takes the cannon's place, and at its cast the topmost toys light up, float away and pop.</summary>
public sealed class FairyDustBooster : Booster
{
    public const string NothingToLiftKey = "booster.fairy_dust.nothing_to_lift";

    const string StaysKey = "booster.fairy_dust.stays", TiedKey = "booster.fairy_dust.tied";

    /// <summary>A step times out this many seconds after its expected duration.</summary>
    const float Grace = 1;

    static readonly int s_applyTrigger = Animator.HashOf("Apply");

    [Authored] int m_itemCount = 6;

    [Authored]
    List<ObstacleType> m_excludedTypes =
    [
        ObstacleType.Wormhole, ObstacleType.BlueMagnet, ObstacleType.RedMagnet, ObstacleType.Pinata, ObstacleType.Tnt,
        ObstacleType.Bouncer,
    ];

    /// <summary>Toys that are falling anyway aren't worth the magic.</summary>
    [Authored] bool m_skipAirborne = true;

    /// <summary>How long the wand stays after the use.</summary>
    [Authored] float m_introSeconds = 3.2f;

    /// <summary>The longest wait for the wand's animation to report its cast.</summary>
    [Authored] float m_castSeconds = 2;

    [Authored] Feedback? m_castFeedback;
    [Authored] FairyDustTrailSettings m_trail = new();

    /// <summary>How long all glow before they rise.</summary>
    [Authored] float m_highlightSeconds = 0.4f;

    [Authored] bool m_glowEnabled = true;
    [Authored] Material? m_glowMaterial;
    [Authored] SceneObject? m_glowParticles;
    [Authored] FairyDustGlowSettings m_glow = new();
    [Authored] FairyDustLiftSettings m_lift = new();
    [Authored] Feedback? m_liftFeedback;
    [Authored] float m_holdAtTopSeconds = 0.2f;
    [Authored] SceneObject? m_popVfx;

    /// <summary>One effect for each cell of a toy, instead of one that is scaled.</summary>
    [Authored] bool m_popVfxPerCell = true;

    /// <summary>The effect's scales for the smallest and the largest of <see cref="m_popVfxExtentRange"/>.</summary>
    [Authored] Vector2 m_popVfxScaleRange = new(1, 1.5f);

    [Authored] Vector2 m_popVfxExtentRange = new(1, 5);
    [Authored] Feedback? m_popFeedback;

    /// <summary>Scales the sound and vibration of each toy's breaking, since those of many toys add up.</summary>
    [Authored] float m_popBreakStrength = 1;

    [Authored] float m_popStagger = 0.05f;
    [Authored] float m_settleSeconds = 0.4f;

    public override bool IsSequence => true;

    static SceneObject? Wand => BoosterManager.Instance != null ? BoosterManager.Instance.FairyDustWand : null;

    public override void Prewarm()
    {
        if (m_glowEnabled && m_glowMaterial != null) m_glowMaterial.PrepareShader();
    }

    public override void WarmUp(BoosterWarmupStage stage)
    {
        Prewarm();
        stage.Lend(Wand);
        if (m_trail.Active) stage.SpawnEffect(m_trail.Prefab);
        if (m_glowEnabled)
        {
            stage.SpawnGlow(m_glowMaterial);
            stage.SpawnMeshParticles(m_glowParticles);
        }

        stage.SpawnEffect(m_popVfx);
    }

    public override void OnActivate(BallController cannon)
    {
        ShowWand();
        cannon.Model.SetCannonVariant(CannonVariant.None);
    }

    public override void OnDeactivate(BallController cannon) => PutWandAway(cannon);

    public override bool CanRunSequence(out string? warningText)
    {
        warningText = null;
        var level = LevelController.Instance != null ? LevelController.Instance.CurrentLevel : null;
        if (level == null || m_itemCount < 1) return false;
        if (Choose(level).Count > 0) return true;
        Log.Warning($"[FairyDust] Nothing to lift on '{level.Owner.Name}' — activation refused, charge kept.");
        warningText = Loc.GetRequired(NothingToLiftKey);
        return false;
    }

    List<Obstacle> Choose(Level level)
    {
        level.ReleaseSpawnStabilization();
        return FairyDustTargeting.SelectTop(level, m_itemCount, m_excludedTypes, m_skipAirborne);
    }

    float PopVfxScale(Obstacle toy)
    {
        var (smallest, largest) = (m_popVfxExtentRange.X, m_popVfxExtentRange.Y);
        float share = smallest == largest ? 0 : Math.Clamp((toy.LargestExtent - smallest) / (largest - smallest), 0, 1);
        return float.Lerp(m_popVfxScaleRange.X, m_popVfxScaleRange.Y, share);
    }

    /// <summary>Switched off first, so that its entrance plays again.</summary>
    static void ShowWand()
    {
        HideWand();
        if (Wand != null) Wand.SetActive(true);
    }

    static void HideWand()
    {
        if (Wand != null) Wand.SetActive(false);
    }

    /// <summary>Hides the wand and restores the normal cannon, unless another booster has switched cannons meanwhile.</summary>
    static void PutWandAway(BallController? cannon)
    {
        HideWand();
        if (cannon != null && cannon.Model.Variants != null && cannon.Model.Variants.Current == CannonVariant.None)
            cannon.Model.SetCannonVariant(CannonVariant.Normal);
    }

    /// <summary>Runs concurrently with the rest of the show.</summary>
    async Promise PlayIntroAsync(Show show)
    {
        if (m_introSeconds > 0 && Wand != null)
        {
            Wand.SetActive(true);
            var animator = Wand.GetBelow<Animator>(includeInactive: true);
            if (animator != null) animator.SetTrigger(s_applyTrigger);
            await Promise.Wait(m_introSeconds);
        }

        // After the show the wand may already be out for the next one.
        if (!show.IsOver) HideWand();
    }

    SceneObject? TrailOrigin()
    {
        if (Wand == null || m_trail.OriginName.Length == 0) return Wand;
        var origin = Wand.FindBelow(m_trail.OriginName);
        if (origin != null) return origin;
        Log.Warning($"[FairyDust] No '{m_trail.OriginName}' under the wand — the hit trails leave from its root.");
        return Wand;
    }

    /// <returns>Where the wand's tip is then; null without a wand.</returns>
    async Promise<Vector3?> WaitForCastAsync(Show show)
    {
        var origin = TrailOrigin();
        var events = FairyDustWandEvents.Attach(Wand);
        if (events != null) events.Arm(origin);
        PlayIntroAsync(show).Forget();
        m_castFeedback?.Play();
        await show.WaitUntil(() => events != null && events.CastLanded, m_castSeconds);
        if (!show.Holds || events == null || origin == null) return null;
        if (events.CastLanded) return events.LandedAt;
        Log.Warning($"[FairyDust] The wand never reported {FairyDustWandEvents.CastLandedFunction} within "
            + $"{m_castSeconds:0.##} s of Use — cast taken as landed on the fallback timer.");
        return FairyDustWandEvents.PointOf(origin);
    }

    /// <summary>However the show ends, toys, wand and cannon are put back.</summary>
    public override async Promise RunSequenceAsync(BallController? cannon)
    {
        var controller = LevelController.Instance;
        var level = controller != null ? controller.CurrentLevel : null;
        if (controller == null || level == null)
        {
            PutWandAway(cannon);
            return;
        }

        if (cannon != null) cannon.Model.SetCannonVariant(CannonVariant.None);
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
        // Only what stands when the wand strikes counts, and is paid for: all may have fallen while it swung.
        var items = Choose(show.Level);
        if (items.Count == 0 || BoosterManager.Instance == null || !BoosterManager.Instance.PayForSequence(this)) return;
        show.Lift.Hold(items, m_lift);
        BeginGlow(show, items);
        if (m_trail.Active) await FlyTrailsAsync(show, items, tip);
        await show.Wait(m_highlightSeconds + (show.Glow != null ? show.Glow.RevealSeconds : 0));
        if (!show.Holds) return;
        await LiftAsync(show);
        await show.Wait(m_holdAtTopSeconds);
        await PopAsync(show, items);
        // A full load explains by itself why the other toys stay.
        if (show.Holds && items.Count < m_itemCount) BoosterManager.ShowWarning(WhyToysStay(show.Level));
    }

    /// <summary>Null if the wand left nothing that it could never lift.</summary>
    string? WhyToysStay(Level level)
    {
        var left = LevelController.ObstacleScope(level)!.GetAllBelow<Obstacle>().FindAll(static toy => !toy.Completed);
        var refused = left.Find(toy => m_excludedTypes.Contains(toy.Type));
        var kind = refused != null ? refused.Kind : null;
        if (kind != null) return Loc.Get(StaysKey, ("toys", kind.Label));
        var tied = FairyDustTargeting.FindTied();
        return left.Exists(toy => toy.Body != null && tied.Contains(toy.Body)) ? Loc.Get(TiedKey) : null;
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

    /// <summary>The state of one use of the wand. Its waits end in the same frame as the attempt.</summary>
    sealed class Show
    {
        public Show(LevelController controller, Level level)
        {
            (Controller, Level) = (controller, level);
            Lift = Create<FairyDustLift>();
        }

        public LevelController Controller { get; }

        public Level Level { get; }

        public string? SessionId { get; } = LevelController.SessionId;

        public FairyDustLift Lift { get; }

        public FairyDustGlow? Glow { get; set; }

        public List<FairyDustHitTrail> Trails { get; } = [];

        public bool IsOver { get; private set; }

        /// <summary>The attempt in which it began is still being played.</summary>
        public bool Holds => Level != null && SessionId == LevelController.SessionId;

        /// <summary>Creates the component on a new object in the level's scene.</summary>
        public T Create<T>() where T : Component, new()
        {
            var holder = new SceneObject(typeof(T).Name);
            if (Controller.Owner.Scene is { } scene) Scenes.Move(holder, scene);
            return holder.Add<T>();
        }

        public void Reveal(Obstacle? toy)
        {
            if (toy != null && Glow != null) Glow.Reveal(toy);
        }

        public bool AllTrailsLanded() => Trails.TrueForAll(static trail => trail == null || trail.Landed);

        public Promise Wait(float seconds) => WaitUntil(static () => false, seconds);

        public async Promise WaitUntil(Func<bool> isDone, float atMostSeconds)
        {
            double deadline = Time.Now + atMostSeconds;
            while (Holds && !isDone() && Time.Now < deadline) await Promise.Yield();
        }

        public void End()
        {
            IsOver = true;
            if (Lift != null) Lift.Finish();
            if (Glow != null) Glow.Finish();
            foreach (var trail in Trails)
            {
                if (trail != null && !trail.Landed) trail.Abort();
            }
        }
    }
}
