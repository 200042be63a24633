using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// Base of the effects that fly an icon into a counter: one reused flyer, the hold on the counter, the punch at the landing, and
/// a callback that is called exactly once with the outcome. If a reference is missing, there is no flight and the count just
/// changes.
/// </summary>
public abstract class IconFlightFX<TSettings> : Component where TSettings : IconFlightSettings
{
    [Authored] SceneObject? m_flyerPrefab;

    TSettings? m_settings;
    Action<bool>? m_onFlightEnded;
    TweenHandle m_targetPunchHandle;

    /// <summary>The scale of the punch target at rest, while a punch is under way.</summary>
    Vector3? m_punchBaseScale;

    /// <summary>True from the start of a flight to its landing. The counter is held for just as long.</summary>
    public bool IsPlaying { get; private set; }

    protected EffectRuns Runs { get; } = new();

    protected abstract string LogTag { get; }

    protected abstract Rect? LandingPoint { get; }

    protected virtual SceneObject? PunchTarget => LandingPoint != null ? LandingPoint.Owner : null;

    public override void OnDisable() => Stop();

    public override void OnDestroy()
    {
        if (m_settings != null) m_settings.Owner.Destroy();
    }

    /// <summary>Cancels the flight; its callback gets false.</summary>
    public void Stop()
    {
        Runs.Next();
        if (m_settings != null) m_settings.Hide();
        EndPunch();
        EndFlight(landed: false);
    }

    protected abstract void SetCounterHeld(bool isHeld);

    /// <summary>Ends an earlier flight, holds the counter and lays the flyer over the source.</summary>
    /// <returns>False if there is no flight; the callback has been called.</returns>
    protected bool TryBegin(Image source, Action<bool>? onFlightEnded, [NotNullWhen(true)] out TSettings? flyer, out int run)
    {
        Stop();
        run = Runs.Next();
        flyer = LandingPoint != null ? EnsureFlyer() : null;
        if (flyer == null || flyer.Duration <= 0)
        {
            onFlightEnded?.Invoke(false);
            return false;
        }

        (IsPlaying, m_onFlightEnded) = (true, onFlightEnded);
        SetCounterHeld(true);
        flyer.PlaceOver(source);
        return true;
    }

    /// <summary>Completes when the particles have died out.</summary>
    protected async Promise LandAsync(TSettings flyer, int run)
    {
        flyer.Land(LandingPoint, LogTag);
        if (LandingPoint != null && LandingPoint.Owner.TryGet<RewardHitFeedback>(out var feedback)) feedback.PlayHitVfx();
        EndFlight(landed: true);
        PunchAsync(flyer, run).Forget();
        if (await Runs.OutlastsAsync(run, () => flyer.HasLiveParticles, flyer.VfxTailTimeout))
        {
            Log.Warning(
                $"{LogTag} Flight particles still alive {flyer.VfxTailTimeout:0.##}s after the landing "
                + "— tearing down anyway. Check the systems are one-shot.", this);
        }

        if (Runs.IsCurrent(run)) flyer.Hide();
    }

    TSettings? EnsureFlyer()
    {
        if (m_settings != null) return m_settings;
        var template = m_flyerPrefab != null ? m_flyerPrefab.Get<TSettings>() : null;
        if (template == null)
        {
            Log.Warning($"{LogTag} The flight has no flyer template — nothing flies, and the count just steps up.", this);
            return null;
        }

        if (template.Mover == null || template.Badge == null)
        {
            Log.Warning(
                $"{LogTag} {template.Owner.Name} is missing its Mover or Badge — there is nothing to fly, so the count just "
                + "steps up.", this);
            return null;
        }

        m_settings = template.Owner.Clone().Get<TSettings>()!;
        m_settings.Owner.Name = template.Owner.Name;
        m_settings.Prepare();
        return m_settings;
    }

    void EndFlight(bool landed)
    {
        if (!IsPlaying) return;
        var callback = m_onFlightEnded;
        (IsPlaying, m_onFlightEnded) = (false, null);
        SetCounterHeld(false);
        callback?.Invoke(landed);
    }

    async Promise PunchAsync(TSettings flyer, int run)
    {
        var target = PunchTarget;
        if (target == null || !Runs.IsCurrent(run)) return;
        if (flyer.TargetPunchDuration <= 0 || Mathx.Approximately(flyer.TargetPunchScale, 1)) return;
        float half = flyer.TargetPunchDuration / 2;
        var rest = target.LocalScale;
        m_punchBaseScale = rest;
        m_targetPunchHandle = target.JTScale(rest * flyer.TargetPunchScale, half, flyer.TargetPunchEase);
        if (!await Runs.WaitAsync(run, half) || target == null) return;
        m_targetPunchHandle.Kill();
        m_targetPunchHandle = target.JTScale(rest, half, flyer.TargetPunchEase);
        if (await Runs.WaitAsync(run, half)) EndPunch();
    }

    void EndPunch()
    {
        m_targetPunchHandle.Kill();
        if (m_punchBaseScale is { } rest && PunchTarget != null) PunchTarget.LocalScale = rest;
        m_punchBaseScale = null;
    }
}
