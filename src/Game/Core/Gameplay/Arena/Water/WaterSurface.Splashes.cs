using System.Numerics;
using Engine.Loop;
using Engine.Physics;
using Foundation.Audio;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>Splashes and ripples: when and where they play, how large, and what is heard.</summary>
public sealed partial class WaterSurface
{
    public const int MaxSplashInstances = 64;

    /// <summary>A body that goes down slower isn't falling.</summary>
    const float FallingSpeed = 0.01f;

    const Feedback.Type HeardAndSeen = Feedback.Type.Sfx | Feedback.Type.CameraShake;

    readonly Dictionary<WaterSplash, SplashPool> m_splashPools = [];
    double m_nextPieceSplashAt;

    /// <param name="at">On the surface.</param>
    /// <param name="strength">From 0 to 1.</param>
    /// <param name="template">Null for the water's own.</param>
    /// <param name="minor">Skipped while many splashes are playing.</param>
    public void Splash(Vector3 at, float strength, WaterSplash? template, bool minor)
    {
        var splash = GetSplash(template != null ? template : m_splashPrefab, minor, at);
        if (splash != null) splash.Play(strength);
    }

    public void Ripple(Vector3 at, float size)
    {
        var splash = GetSplash(m_splashPrefab, minor: true, at);
        if (splash != null) splash.PlayRipple(size);
    }

    /// <summary>The sound of the highest tier that the length reaches, or else of the lowest tier.</summary>
    public SfxAsset? SplashSfxFor(int length)
    {
        SplashSfxTier? reached = null, lowest = null;
        foreach (var tier in m_splashSfxByLength)
        {
            if (tier.Sfx == null) continue;
            if (tier.MinLength <= length && (reached == null || tier.MinLength > reached.MinLength)) reached = tier;
            if (lowest == null || tier.MinLength < lowest.MinLength) lowest = tier;
        }

        return (reached ?? lowest)?.Sfx;
    }

    WaterSplash? GetSplash(WaterSplash? template, bool minor, Vector3 at)
    {
        var splash = template != null ? PoolOf(template).Claim(minor, m_splashPoolSize) : null;
        if (splash != null) splash.Owner.Position = at;
        return splash;
    }

    SplashPool PoolOf(WaterSplash template) =>
        m_splashPools.TryGetValue(template, out var pool) ? pool : m_splashPools[template] = new SplashPool(template, Owner);

    WaterSplash? SplashPrefabFor(in Faller who)
    {
        var own = who.Obstacle != null ? who.Obstacle.WaterSplash : who.Ball != null ? who.Ball.WaterSplash : null;
        return own != null ? own : m_splashPrefab;
    }

    /// <summary>Seconds ahead of the contact at which a splash has to start, to burst on time.</summary>
    float SplashLead(in Faller who)
    {
        var template = SplashPrefabFor(who);
        return m_splashLeadTime + (template != null ? PoolOf(template).StartDelay : 0);
    }

    /// <summary>The body's longest side in whole cells.</summary>
    static int SplashLength(in Faller who)
    {
        var size = Vector3.Zero;
        if (who.Obstacle != null) size = SizeOf(who.Obstacle);
        else if (who.Ball != null && who.Ball.Owner.TryGet<SphereCollider>(out var sphere))
            size = 2 * sphere.Radius * Vector3.Abs(sphere.Owner.LossyScale);
        return Math.Max(1, (int)MathF.Round(MathF.Max(size.X, MathF.Max(size.Y, size.Z))));
    }

    void SplashEarly(Approaching record, Collider lowest, float bottom)
    {
        var (who, velocity) = (record.Who, record.Who.Body.Velocity);
        if (velocity.Y >= -FallingSpeed) return;
        float seconds = (bottom - m_surfaceHeight) / -velocity.Y;
        if (seconds > SplashLead(who) || record.Geometry.IsFlatLanding(m_flatLandingAngle)) return;
        record.Splashed = true;
        var at = OnSurface(record.Geometry.FirstContactPoint(lowest) + velocity * seconds);
        PlayEntrySplash(who, at, who.Body.UsesGravity ? velocity + Physics.Gravity * seconds : velocity, SplashLength(who));
    }

    void SplashOrHold(Floater floater, in LandingGeometry geometry, Collider collider)
    {
        bool isFlat = geometry.IsFlatLanding(m_flatLandingAngle);
        var point = isFlat ? floater.Who.Body.WorldCenterOfMass : geometry.FirstContactPoint(collider);
        (floater.SplashPending, floater.PendingAt) = (true, OnSurface(point));
        if (!isFlat || point.Y <= m_surfaceHeight) PlayHeldSplash(floater);
    }

    void UpdatePendingSplash(Floater floater)
    {
        var (center, velocity) = (floater.Who.Body.WorldCenterOfMass, floater.Who.Body.Velocity);
        floater.PendingAt = OnSurface(center);
        if (center.Y > m_surfaceHeight && velocity.Y < -FallingSpeed && m_clock - floater.EnteredAt < m_flatSplashMaxDelay)
        {
            float seconds = (center.Y - m_surfaceHeight) / -velocity.Y;
            if (seconds > SplashLead(floater.Who)) return;
            floater.PendingAt = OnSurface(center + velocity * seconds);
        }

        PlayHeldSplash(floater);
    }

    void PlayHeldSplash(Floater floater)
    {
        if (!floater.SplashPending) return;
        floater.SplashPending = false;
        PlayEntrySplash(floater.Who, floater.PendingAt, floater.EntryVelocity, floater.SplashLength);
    }

    void PlayEntrySplash(in Faller who, Vector3 at, Vector3 velocity, int length)
    {
        float speed = MathF.Max(velocity.Length() / 2, -velocity.Y), range = m_splashMaxSpeed - m_splashMinSpeed;
        float strength = range != 0 ? Math.Clamp((speed - m_splashMinSpeed) / range, 0, 1) : 0;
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
            m_nextPieceSplashAt = Time.Now + m_pieceSplashInterval;
            PlayScaled(m_plipFeedback, MathF.Max(0.3f, strength), HeardAndSeen);
        }

        Splash(at, strength * m_pieceSplashScale, null, minor: true);
    }

    void PlaySplashFeedback(float strength, int length)
    {
        bool isHeavy = strength >= m_heavySplashStrength && HasContent(m_heavySplashFeedback);
        var sound = SplashSfxFor(length);
        strength = MathF.Max(0.35f, strength);
        if (sound != null) SfxPlayer.Instance.PlaySfx(sound, strength);
        var types = sound != null ? Feedback.Type.CameraShake : HeardAndSeen;
        PlayScaled(isHeavy ? m_heavySplashFeedback : m_splashFeedback, strength, types);
    }

    void PlayScaled(Feedback? feedback, float strength, Feedback.Type types)
    {
        feedback?.Play(strength, types);
        feedback?.PlayHaptic(float.Lerp(m_hapticMinIntensity, 1, Math.Clamp(strength, 0, 1)));
    }

    static bool HasContent(Feedback? feedback) => feedback != null && (feedback.Sfx != null || feedback.Haptic != null);
}
