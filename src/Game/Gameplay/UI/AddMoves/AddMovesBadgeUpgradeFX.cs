using System.Numerics;
using Core.UI;
using Engine.Animation;
using Engine.Drawing;
using Engine.Input;
using Engine.UI;
using Foundation.Feedbacks;
using Foundation.Unmanaged;

namespace Core.Gameplay.UI;

/// <summary>More balls are on offer than before: a small badge drops onto the old one, which turns into the new.</summary>
public sealed class AddMovesBadgeUpgradeFX : Component
{
    /// <summary>A child of this object.</summary>
    [Authored] Rect? m_flyer;

    [Authored] Image? m_flyerImage;
    [Authored] Animator? m_flyerAnimator;
    [Authored] ParticleSystem? m_spawnVfx;
    [Authored] ParticleSystem? m_impactVfx;
    [Authored] float m_startDelay = 0.35f;
    [Authored] float m_holdBeforeFlight = 0.25f;
    [Authored] string m_flyerStateName = "Fly";
    [Authored] string m_impactStateName = "Hit";
    [Authored] float m_impactHold = 0.4f;
    [Authored] float m_vfxTailTimeout = 3;
    [Authored] Feedback? m_impactFeedback;

    /// <summary>From the badge to the spawn point.</summary>
    [Authored] Vector2 m_spawnOffset = new(150, 800);

    /// <summary>When set, the flyer spawns midway between its top edge and the top of the safe area.</summary>
    [Authored] Rect? m_spawnGapBottom;

    /// <summary>How far below that middle it spawns.</summary>
    [Authored] float m_spawnAnchorAboveCentre;

    [Authored] TweenSettings m_flightTween = new();

    /// <summary>From the middle of the straight line to the curve's control point.</summary>
    [Authored] Vector2 m_flightArc = new(140, 60);

    [Authored] int m_flightSamples = 32;

    readonly EffectRuns m_runs = new();
    Upgrade? m_upgrade;
    TweenHandle m_flightHandle;

    /// <summary>Once for each run: at the hit, or when the run is finished before it.</summary>
    public event Action? Landed;

    public bool IsPlaying => m_upgrade != null;

    public bool IsFlying { get; private set; }

    public float TimeUntilSwap => m_startDelay + m_holdBeforeFlight + m_flightTween.Delay + m_flightTween.Duration;

    public override void OnCreate()
    {
        if (m_flyer != null) m_flyer.Owner.SetActive(false);
    }

    public override void OnDisable() => Finish(notify: true);

    /// <param name="addedSprite">What flies; the new tier's own icon if there is none.</param>
    public async Promise Play(Image targetBadge, Animator? targetAnimator, Sprite? fromSprite, Sprite toSprite, Sprite? addedSprite)
    {
        Finish(notify: true);
        targetBadge.Sprite = toSprite;
        if (m_flyer == null || m_flyerImage == null)
        {
            Log.Warning("[AddMoves] Badge upgrade has no flyer wired — showing the new tier flat.", this);
            return;
        }

        if (fromSprite == null || fromSprite == toSprite) return;
        var upgrade = new Upgrade(
            targetBadge, targetAnimator, toSprite, targetBadge.Owner.LocalScale, targetBadge.Owner.LocalRotation);
        (m_upgrade, IsFlying) = (upgrade, true);
        targetBadge.Sprite = fromSprite;
        m_flyerImage.Sprite = addedSprite != null ? addedSprite : toSprite;
        int run = m_runs.Next();
        await RunAsync(upgrade, run);
        if (m_runs.IsCurrent(run)) Finish(notify: true);
    }

    /// <summary>Ends the effect at once, with the badge on the new tier.</summary>
    public void Finish(bool notify)
    {
        m_runs.Next();
        m_flightHandle.Kill();
        if (m_upgrade is { } upgrade && upgrade.Badge != null)
        {
            upgrade.Badge.Sprite = upgrade.Sprite;
            (upgrade.Badge.Owner.LocalScale, upgrade.Badge.Owner.LocalRotation) = (upgrade.Scale, upgrade.Rotation);
        }

        m_upgrade = null;
        if (m_flyer != null) m_flyer.Owner.SetActive(false);
        EndFlight(notify);
    }

    public void Stop() => Finish(notify: false);

    static void PlayState(Animator? animator, string state)
    {
        if (animator == null || state.Length == 0 || !animator.IsActiveAndEnabled) return;
        if (!animator.HasState(state))
        {
            string controller = animator.Controller != null ? animator.Controller.Name : "(no controller)";
            Log.Warning($"[AddMoves] Badge upgrade: no '{state}' state on {controller} — that half of the effect won't play.");
            return;
        }

        animator.Play(state);
        animator.Advance(0);
    }

    async Promise RunAsync(Upgrade upgrade, int run)
    {
        if (!await m_runs.WaitAsync(run, m_startDelay)) return;
        if (!IsActiveAndEnabled)
        {
            Log.Message(
                "[AddMoves] Badge upgrade dropped: the effect was not active once the popup had opened "
                + "— showing the new tier flat.");
            return;
        }

        ShowFlyer(SpawnPoint(upgrade.Badge));
        if (!await m_runs.WaitAsync(run, m_holdBeforeFlight)) return;
        StartFlight(m_flyer!.Owner, upgrade.Badge);
        if (!await m_runs.WaitAsync(run, m_flightTween.Delay + m_flightTween.Duration)) return;
        OnBadgeHit(upgrade, PlaceOf(upgrade.Badge));
        if (!await m_runs.WaitAsync(run, m_impactHold)) return;
        if (await m_runs.OutlastsAsync(run, ParticlesAreAlive, m_vfxTailTimeout))
        {
            Log.Warning(
                $"[AddMoves] Badge upgrade particles still alive {m_vfxTailTimeout:0.##}s after the hit — ending the effect "
                + "anyway. Check the systems are one-shot.", this);
        }
    }

    bool ParticlesAreAlive() => IconFlightSettings.IsAlive(m_spawnVfx) || IconFlightSettings.IsAlive(m_impactVfx);

    void ShowFlyer(Vector3 place)
    {
        m_flyer!.Owner.LocalPosition = place;
        m_flyerImage!.Enabled = true;
        m_flyer.Owner.SetActive(true);
        PlayState(m_flyerAnimator, m_flyerStateName);
        if (m_spawnVfx != null) m_spawnVfx.Play();
    }

    void OnBadgeHit(Upgrade upgrade, Vector3 place)
    {
        upgrade.Badge.Sprite = upgrade.Sprite;
        m_flyer!.Owner.LocalPosition = place;
        m_flyerImage!.Enabled = false;

        // The flyer stays active for as long as its trail fades.
        if (IconFlightSettings.IsAlive(m_spawnVfx)) m_spawnVfx!.Stop();
        else m_flyer.Owner.SetActive(false);
        if (m_impactVfx != null)
        {
            m_impactVfx.Owner.LocalPosition = place;
            m_impactVfx.Play();
        }

        m_impactFeedback?.Play();
        PlayState(upgrade.Animator, m_impactStateName);
        EndFlight(notify: true);
    }

    void EndFlight(bool notify)
    {
        if (!IsFlying) return;
        IsFlying = false;
        if (notify) Listeners.Notify(Landed);
    }

    Vector3 PlaceOf(Image badge) => Owner.ToLocal(badge.Owner.Position) with { Z = 0 };

    Vector3 SpawnPoint(Image badge)
    {
        var point = PlaceOf(badge) + new Vector3(m_spawnOffset, 0);
        var safeTop = new Vector2(Screen.Width / 2f, Screen.SafeArea.Max.Y);
        if (m_spawnGapBottom == null || !Owner.TryGet(out Rect? own) || !own.TryFromScreen(safeTop, out var top)) return point;
        var gapBottom = Owner.ToLocal(m_spawnGapBottom.Owner.ToWorld(new Vector3(m_spawnGapBottom.Area.Max, 0)));
        return point with { Y = (gapBottom.Y + top.Y) / 2 - m_spawnAnchorAboveCentre };
    }

    void StartFlight(SceneObject flyer, Image badge)
    {
        m_flightHandle.Kill();
        var to = PlaceOf(badge);
        if (m_flightTween.Duration <= 0)
        {
            flyer.LocalPosition = to;
            return;
        }

        var from = flyer.LocalPosition;
        using var controls = new UList<Vector3>(3, Allocator.Temp);
        controls.Add(from);
        controls.Add((from + to) / 2 + new Vector3(m_flightArc, 0));
        controls.Add(to);
        using var samples = Bezier.GenerateSamples(controls, m_flightSamples);
        var path = new TweenPathData(samples.AsSpan(), TweenPathDurationMode.DistanceBased);
        m_flightHandle = flyer.FlyAlong(path, badge.Owner, m_flightTween.Duration, m_flightTween.Ease).SetDelay(m_flightTween.Delay);
    }

    public sealed class TweenSettings
    {
        [Authored] public float Duration { get; set; } = 0.4f;

        [Authored] public EaseSelector Ease { get; set; } = JTEase.InOutCubic;

        [Authored] public float Delay { get; set; }
    }

    /// <summary>The badge, the sprite that it ends with, and its pose at rest.</summary>
    readonly record struct Upgrade(Image Badge, Animator? Animator, Sprite Sprite, Vector3 Scale, Quaternion Rotation);
}
