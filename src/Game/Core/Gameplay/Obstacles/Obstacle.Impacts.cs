using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;
using Foundation.Feedbacks;
using Foundation.Haptics;

namespace Core.Gameplay;

/// <summary>What a hit does: sound, vibration, and possibly the toy's destruction.</summary>
public partial class Obstacle
{
    /// <summary>Softer hits raise no dust.</summary>
    const float ImpactVfxMinSpeed = 10;

    /// <summary>A thing that is no ball must hit this squarely to set an explosive toy off.</summary>
    const float HeadOn = 0.6f;

    /// <summary>Seconds between the sounds of any two bumps: a tower that topples rattles, and leaves room for the hits.</summary>
    const float BumpSoundInterval = 0.05f;

    /// <summary>Seconds from touching a table to checking whether the toy sank into it.</summary>
    const float TableCheckDelay = 0.1f;

    static double s_nextBumpSound;

    /// <summary>Shown where something hits hard.</summary>
    [Authored] SceneObject? m_impactEffect;

    /// <summary>From this speed on a hit sets an explosive toy off. Whatever is softer only nudges it.</summary>
    [Authored] float m_explodeMinSpeed = 10;

    /// <summary>How much faster anything but a ball has to be.</summary>
    [Authored] float m_explodeNonBallSpeedMultiplier = 1.5f;

    /// <summary>
    /// The share of its speed that a ball keeps when it breaks straight through: through the first toy of a row, the one
    /// right behind it, and so on; the last number holds for the rest.
    /// </summary>
    [Authored] float[] m_punchThroughRetention = [0.55f, 0.35f, 0.15f];

    /// <summary>From this speed on bumps of toys against each other and the table are felt or heard; 0 turns it off.</summary>
    [Authored] float m_collisionHapticMinSpeed = 4;

    [Authored] float m_collisionHapticStrengthMultiplier = 0.5f;

    /// <summary>A rocket sets the toy off instead of boring through.</summary>
    public virtual bool DetonatesOnPierce => false;

    /// <summary>If false, an explosive toy lands whole and is still cleared.</summary>
    public virtual bool DetonatesOnGround => true;

    public virtual bool DetonatesOnNonBallImpact => true;

    public virtual bool SinksInSand => true;

    /// <summary>When to look whether the toy is stuck in a table, on the physics clock.</summary>
    public float TableCheckAt { get; set; } = float.MaxValue;

    /// <summary>A ball of that speed doesn't bounce off, but breaks the toy and flies on.</summary>
    public virtual bool BallPunchesThrough(float impactSpeed) => m_explodes && impactSpeed >= m_explodeMinSpeed;

    /// <param name="punch">The toy's position in the row of toys passed, from 1.</param>
    public float PunchThroughRetention(int punch) =>
        m_punchThroughRetention.Length == 0 ? 1 : m_punchThroughRetention[Math.Min(punch, m_punchThroughRetention.Length) - 1];

    /// <summary>Whether a ball that a bouncer sped up pushes the toy harder there.</summary>
    public virtual bool TakesBallImpactBoost(in ContactPoint contact) => true;

    /// <summary>An explosive toy that falls on sand may sink in whole.</summary>
    public virtual bool SandKeepsWhole(SandGround sand) => false;

    public override void OnContactBegin(in Contact contact)
    {
        SetUpPhysics();
        bool wasAirborne = BeginTouch(contact);
        if (IsFrozenForStageSlide) return;
        var impact = new Impact(contact, wasAirborne);
        if (!impact.IsGround) impact.IsOtherStage = LeftItsStage(contact.Other.Owner);
        if (impact.IsBall) ReleaseLevel(contact);
        if (impact.Layer == s_platformLayer) WatchTable();
        impact.Boost = TakeBallBoost(contact);
        if (!impact.IsGround) LimitRise();
        Meet(contact);
        if (m_explodes) HitExplosive(impact);
        else Hit(impact);
    }

    public override void OnContactEnd(in Contact contact)
    {
        if (!IsBall(contact)) EndTouch();
        Part(contact);
    }

    /// <summary>Called for an explosive toy that landed without exploding.</summary>
    protected virtual void OnLandedWholeOnFloor(float impactSpeed) { }

    protected virtual SceneObject? ImpactVfxFor(in ContactPoint contact) => m_impactEffect;

    /// <summary>
    /// A toy that rests on a table only rattles. A ball's hit has sound and particles, and the ground destroys it.
    /// </summary>
    void Hit(in Impact impact)
    {
        bool isBump = !impact.IsOtherStage && (impact.Layer == s_obstacleLayer || !(impact.IsBall || impact.IsGround));
        if (isBump)
        {
            Bump(impact.Speed);
            return;
        }

        PlayHit(impact.Speed);
        if (impact.Sand == null) ShowImpact(impact);
        if (m_completed || !(impact.IsEnd || IsShotInMidair(impact))) return;
        Complete();
        var sand = impact.Sand;
        if (sand != null)
        {
            if (SinksInSand && sand.Catch(this, impact.Point, impact.Speed)) return;
            sand.OnObstacleBreak(impact.Point, impact.Speed);
        }

        SpawnBroken(StrengthOf(impact.Speed), burst: true, pierce: false);
    }

    void HitExplosive(in Impact impact)
    {
        float blastSpeed = m_body != null && !m_body.IsKinematic
            ? impact.Boost * impact.Contact.Impulse.Length() / m_body.Mass
            : impact.Speed;
        var sand = impact.Sand;
        if (!m_completed && sand != null && SinksInSand && RendererRoot != null && SandKeepsWhole(sand))
        {
            PlayHit(impact.Speed);
            Complete();
            if (!sand.Catch(this, impact.Point, impact.Speed)) ExplodeOnImpact(impact, blastSpeed);
        }
        else if (!m_completed && impact.IsGround && !DetonatesOnGround)
        {
            PlayHit(impact.Speed);
            ShowImpact(impact);
            Complete();
            OnLandedWholeOnFloor(impact.Speed);
        }
        else if (!m_completed && (impact.IsEnd || IsDetonatedBy(impact)))
        {
            ExplodeOnImpact(impact, blastSpeed);
        }
    }

    void ExplodeOnImpact(in Impact impact, float blastSpeed)
    {
        Explode(StrengthOf(impact.Speed), blastSpeed);
        if (impact.Sand != null) impact.Sand.OnGroundExplosion(Owner.Position);
    }

    bool IsDetonatedBy(in Impact impact)
    {
        if (impact.IsBall) return impact.Speed >= m_explodeMinSpeed;
        if (!DetonatesOnNonBallImpact || impact.Speed < m_explodeMinSpeed * m_explodeNonBallSpeedMultiplier) return false;
        return MathF.Abs(Vector3.Dot(Vector3.Normalize(impact.Contact.RelativeVelocity), impact.Normal)) > HeadOn;
    }

    private protected void PlayHit(float speed)
    {
        if (m_common != null) m_common.HitFeedback?.Play(StrengthOf(speed));
    }

    /// <summary>Vibration only; where nothing can vibrate, a soft sound stands in for it.</summary>
    void Bump(float speed)
    {
        if (m_common == null || m_collisionHapticMinSpeed <= 0 || speed < m_collisionHapticMinSpeed) return;
        float strength = StrengthOf(speed) * m_collisionHapticStrengthMultiplier;
        if (HapticPlayer.Enabled)
        {
            m_common.HitFeedback?.Play(strength, Feedback.Type.Haptic);
        }
        else if (Time.Now >= s_nextBumpSound)
        {
            s_nextBumpSound = Time.Now + BumpSoundInterval;
            m_common.HitFeedback?.Play(strength, Feedback.Type.Sfx);
        }
    }

    void ShowImpact(in Impact impact)
    {
        if (impact.Speed <= ImpactVfxMinSpeed) return;
        var effect = ImpactVfxFor(new ContactPoint(impact.Point, impact.Normal));
        var shown = Vfx.SpawnTransient(effect, impact.Point, Angles.LookRotation(-impact.Normal, Vector3.UnitY));
        ToyColorVfx.Apply(shown, RendererRoot);
    }

    float StrengthOf(float speed) => LevelController.ImpactStrength(speed, Owner.Position);

    /// <summary>Caps the upward speed, so that hits don't throw toys off the screen.</summary>
    void LimitRise()
    {
        if (m_body == null || LevelController.Instance == null) return;
        float most = LevelController.Instance.ObstacleMaxYSpeed;
        if (m_body.Velocity.Y > most) m_body.Velocity = m_body.Velocity with { Y = most };
    }

    bool LeftItsStage(SceneObject other) =>
        !m_completed && LevelController.Instance != null && LevelController.Instance.IsOnOtherStage(Owner, other);

    void WatchTable()
    {
        m_tableContacts++;
        if (TableCheckAt == float.MaxValue) TableCheckAt = (float)Time.PhysicsNow + TableCheckDelay;
    }
}
