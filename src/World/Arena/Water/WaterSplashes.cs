using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;
using Foundation.Audio;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>Splashes and ripples: when and where they play, how large, and what is heard.</summary>
sealed class WaterSplashes(WaterSurface water)
{
    /// <summary>A body that goes down slower isn't falling.</summary>
    const float FallingSpeed = 0.01f;

    const Feedback.Type HeardAndSeen = Feedback.Type.Sfx | Feedback.Type.CameraShake;

    readonly Dictionary<WaterSplash, SplashPool> m_pools = [];
    double m_nextPieceSplashAt;

    /// <param name="at">On the surface.</param>
    /// <param name="strength">From 0 to 1.</param>
    /// <param name="template">Null for the water's own.</param>
    /// <param name="minor">Skipped while many splashes are playing.</param>
    public void Splash(Vector3 at, float strength, WaterSplash? template, bool minor)
    {
        var splash = GetSplash(template != null ? template : water.SplashPrefab, minor, at);
        if (splash != null) splash.Play(strength);
    }

    public void Ripple(Vector3 at, float size)
    {
        var splash = GetSplash(water.SplashPrefab, minor: true, at);
        if (splash != null) splash.PlayRipple(size);
    }

    /// <summary>The sound of the highest tier that the length reaches, or else of the lowest tier.</summary>
    public SfxAsset? SfxFor(int length)
    {
        WaterSurface.SplashSfxTier? reached = null, lowest = null;
        foreach (var tier in water.SplashSfxByLength)
        {
            if (tier.Sfx == null) continue;
            if (tier.MinLength <= length && (reached == null || tier.MinLength > reached.MinLength)) reached = tier;
            if (lowest == null || tier.MinLength < lowest.MinLength) lowest = tier;
        }

        return (reached ?? lowest)?.Sfx;
    }

    WaterSplash? GetSplash(WaterSplash? template, bool minor, Vector3 at)
    {
        var splash = template != null ? PoolOf(template).Claim(minor, water.SplashPoolSize) : null;
        if (splash != null) splash.Owner.Position = at;
        return splash;
    }

    SplashPool PoolOf(WaterSplash template) =>
        m_pools.TryGetValue(template, out var pool) ? pool : m_pools[template] = new SplashPool(template, water.Owner);

    WaterSplash? SplashPrefabFor(in Faller who)
    {
        var own = who.Obstacle != null ? who.Obstacle.WaterSplash : who.Ball != null ? who.Ball.WaterSplash : null;
        return own != null ? own : water.SplashPrefab;
    }

    /// <summary>Seconds ahead of the contact at which a splash has to start, to burst on time.</summary>
    float SplashLead(in Faller who)
    {
        var template = SplashPrefabFor(who);
        return water.SplashLeadTime + (template != null ? PoolOf(template).StartDelay : 0);
    }

    /// <summary>A falling body is about to touch the water: its splash starts in time.</summary>
    public void SplashEarly(ApproachingBody record, Collider lowest, float bottom)
    {
        var (who, velocity) = (record.Who, record.Who.Body.Velocity);
        if (velocity.Y >= -FallingSpeed) return;
        float seconds = (bottom - water.SurfaceHeight) / -velocity.Y;
        if (seconds > SplashLead(who) || record.Geometry.IsFlatLanding(water.FlatLandingAngle)) return;
        record.Splashed = true;
        var at = water.OnSurface(record.Geometry.FirstContactPoint(lowest) + velocity * seconds);
        PlayEntrySplash(who, at, who.Body.UsesGravity ? velocity + Physics.Gravity * seconds : velocity, who.Length);
    }

    /// <summary>The body has touched the water. If it landed flat, its splash waits until its middle goes under.</summary>
    public void SplashOrHold(Floater floater, in LandingGeometry geometry, Collider collider)
    {
        bool isFlat = geometry.IsFlatLanding(water.FlatLandingAngle);
        var point = isFlat ? floater.Who.Body.WorldCenterOfMass : geometry.FirstContactPoint(collider);
        (floater.SplashPending, floater.PendingAt) = (true, water.OnSurface(point));
        if (!isFlat || point.Y <= water.SurfaceHeight) PlayHeld(floater);
    }

    public void UpdateHeld(Floater floater, float age)
    {
        var (center, velocity) = (floater.Who.Body.WorldCenterOfMass, floater.Who.Body.Velocity);
        floater.PendingAt = water.OnSurface(center);
        if (center.Y > water.SurfaceHeight && velocity.Y < -FallingSpeed && age < water.FlatSplashMaxDelay)
        {
            float seconds = (center.Y - water.SurfaceHeight) / -velocity.Y;
            if (seconds > SplashLead(floater.Who)) return;
            floater.PendingAt = water.OnSurface(center + velocity * seconds);
        }

        PlayHeld(floater);
    }

    public void PlayHeld(Floater floater)
    {
        if (!floater.SplashPending) return;
        floater.SplashPending = false;
        PlayEntrySplash(floater.Who, floater.PendingAt, floater.EntryVelocity, floater.SplashLength);
    }

    void PlayEntrySplash(in Faller who, Vector3 at, Vector3 velocity, int length)
    {
        float speed = MathF.Max(velocity.Length() / 2, -velocity.Y), range = water.SplashMaxSpeed - water.SplashMinSpeed;
        float strength = range != 0 ? Math.Clamp((speed - water.SplashMinSpeed) / range, 0, 1) : 0;
        if (who.IsMajor)
        {
            var splash = GetSplash(SplashPrefabFor(who), minor: false, at);
            if (splash != null) splash.Play(strength, length);
            PlaySplashFeedback(strength, length);
            return;
        }

        if (who.Kind == FloaterKind.Piece)
        {
            if (Time.Now < m_nextPieceSplashAt) return;
            m_nextPieceSplashAt = Time.Now + water.PieceSplashInterval;
            PlayScaled(water.PlipFeedback, MathF.Max(0.3f, strength), HeardAndSeen);
        }

        Splash(at, strength * water.PieceSplashScale, null, minor: true);
    }

    void PlaySplashFeedback(float strength, int length)
    {
        bool isHeavy = strength >= water.HeavySplashStrength && HasContent(water.HeavySplashFeedback);
        var sound = SfxFor(length);
        strength = MathF.Max(0.35f, strength);
        if (sound != null) SfxPlayer.Instance.PlaySfx(sound, strength);
        var types = sound != null ? Feedback.Type.CameraShake : HeardAndSeen;
        PlayScaled(isHeavy ? water.HeavySplashFeedback : water.SplashFeedback, strength, types);
    }

    void PlayScaled(Feedback? feedback, float strength, Feedback.Type types)
    {
        feedback?.Play(strength, types);
        feedback?.PlayHaptic(float.Lerp(water.HapticMinIntensity, 1, Math.Clamp(strength, 0, 1)));
    }

    static bool HasContent(Feedback? feedback) => feedback != null && (feedback.Sfx != null || feedback.Haptic != null);
}
