using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>
/// A bundle of paper parts on a rope. Each ball bursts one of them; the last two go together, in a blast that throws about
/// what stands near. Then the rope is pulled up, and the pinata is gone.
/// </summary>
public sealed class Pinata : Obstacle
{
    /// <summary>Squared length below which a vector has no direction.</summary>
    const float NoDirection = 1e-6f;

    static readonly Collider[] s_explosionBuffer = new Collider[1024];
    static readonly HashSet<Rigidbody> s_blastHit = [];

    /// <summary>In the order in which they burst.</summary>
    [Authored] readonly List<SceneObject> m_pinataParts = [];

    /// <summary>Switched off in the template: it is built once the body hangs where it should.</summary>
    [Authored] Rope m_rope = null!;

    /// <summary>Hangs on the rope; the toy itself, which holds everything, has no <see cref="Obstacle.Body"/>.</summary>
    [Authored] Rigidbody m_body = null!;

    /// <summary>Holds the rope's upper end.</summary>
    [Authored] SceneObject? m_ropeAnchorA;

    /// <summary>Scaled to the size that the level sets.</summary>
    [Authored] SceneObject? m_scaleAnchor;

    [Authored] SceneObject? m_explosionVfx;

    /// <summary>Left behind where a part bursts; one for each part.</summary>
    [Authored] readonly List<SceneObject?> m_partVfx = [];

    /// <summary>Carried along by the pinata; one for each part.</summary>
    [Authored] readonly List<SceneObject?> m_partVfxOnPinata = [];

    [Authored] Feedback? m_hitFeedback;
    [Authored] Feedback? m_explodeFeedback;

    /// <summary>Where the rope holds the body, in the body's own space at its usual size.</summary>
    [Authored] Vector3 m_ropeAttachOffset = new(0, 7, 0);

    /// <summary>How far the rope is pulled up at the end.</summary>
    [Authored] float m_ropeExitHeight = 25;

    [Authored] float m_ropeExitDuration = 2;

    /// <summary>The piñata hangs quite still until the first hit.</summary>
    [Authored] bool m_startFrozen = true;

    [Authored] float m_scale = 1;

    /// <summary>The momentum that a hit gives, as a multiple of the ball's own.</summary>
    [Authored] float m_hitMomentumMultiplier = 4;

    /// <summary>How far a hit's direction is turned towards the horizontal.</summary>
    [Authored] float m_hitFlatten = 0.6f;

    /// <summary>No hit makes the body faster; 0 sets no limit.</summary>
    [Authored] float m_hitMaxSpeed = 20;

    // The first toy that the swinging body bumps into is the centre of a small blast.
    [Authored] float m_firstContactExplosionForce = 3;
    [Authored] float m_firstContactExplosionRadius = 4;
    [Authored] float m_firstContactExplosionUpwards = 0.5f;

    // Force of the blast when the pinata is destroyed.
    [Authored] float m_killBlastForce = 18;
    [Authored] float m_killBlastRadius = 6;
    [Authored] float m_killBlastUpwards = 1;

    /// <summary>Explosive toys that are nearer go off, too.</summary>
    [Authored] float m_killBlastTriggerRange = 2.5f;

    /// <summary>How fast the blast reaches them.</summary>
    [Authored] float m_killBlastTriggerSpeed = 20;

    // Turns the body in line with the end of the rope.
    [Authored] float m_tiltStiffness = 60;
    [Authored] float m_tiltDampingRatio = 1;

    // Turns it back to where it faced.
    [Authored] float m_yawStiffness = 40;
    [Authored] float m_yawDampingRatio = 1;

    /// <summary>In radians a second.</summary>
    [Authored] float m_maxSpin = 3;

    /// <summary>Acceleration towards the rest position, applied once per hit.</summary>
    [Authored] float m_returnAccel = 28;

    [Authored] float m_returnBrake = 2.5f;
    [Authored] float m_returnBoostDuration = 0.5f;

    /// <summary>No return boost within this distance of the rest position.</summary>
    [Authored] float m_returnBoostMinDistance = 2;

    /// <summary>How far the body may swing towards the camera before it is pushed back.</summary>
    [Authored] float m_cameraGuardDistance = 2;

    [Authored] float m_cameraGuardStiffness = 200;
    [Authored] float m_cameraGuardDamping = 24;

    readonly HashSet<Ball> m_countedBalls = [];
    int m_hitsTaken;
    bool m_firstContactExploded;

    Vector3 m_restHeading;

    /// <summary>The rest position in the space of the body's parent, which may move.</summary>
    Vector3 m_restLocal;

    /// <summary>The up direction in the body's local space.</summary>
    Vector3 m_restUpLocal;

    float m_returnBoostLeft;
    bool m_returnAssistArmed;

    public override ObstacleType Type => ObstacleType.Pinata;

    public override Vector3 Size => base.Size * m_scale;

    public override bool WillHitToys => m_ropeAnchorA != null && Pendulum.WillHitToys(m_body, m_ropeAnchorA.Position);

    Vector3 RestPosition
    {
        get
        {
            var parent = m_body.Owner.Parent;
            return parent != null ? parent.ToWorld(m_restLocal) : m_restLocal;
        }
    }

    public override void OnStart()
    {
        base.OnStart();
        if (m_scaleAnchor != null && !Mathx.Approximately(m_scale, 1)) m_scaleAnchor.LocalScale = new Vector3(m_scale);
        RememberRest();
        ApplyFrictionlessMaterial();
        if (m_startFrozen) m_body.IsKinematic = true;
        m_rope.SetDynamicEnd(1, m_body, m_ropeAttachOffset * m_scale);
        m_rope.Enabled = true;
    }

    public override void OnPhysicsStep()
    {
        if (m_body.IsKinematic || Physics.IsSteppedByScript) return;
        ApplyTiltSpring();
        ApplyYawSpring();
        ApplyReturnBoost();
        ApplyCameraGuard();
    }

    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        data["pinataScale"] = m_scale;
        data["pinataExplosionForce"] = m_firstContactExplosionForce;
        data["pinataExplosionRadius"] = m_firstContactExplosionRadius;
        data["pinataExplosionUpwards"] = m_firstContactExplosionUpwards;
        data["pinataKillBlastForce"] = m_killBlastForce;
        data["pinataKillBlastRadius"] = m_killBlastRadius;
        data["pinataKillBlastUpwards"] = m_killBlastUpwards;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_scale = data.ReadFloat("pinataScale", m_scale);
        m_firstContactExplosionForce = data.ReadFloat("pinataExplosionForce", m_firstContactExplosionForce);
        m_firstContactExplosionRadius = data.ReadFloat("pinataExplosionRadius", m_firstContactExplosionRadius);
        m_firstContactExplosionUpwards = data.ReadFloat("pinataExplosionUpwards", m_firstContactExplosionUpwards);
        m_killBlastForce = data.ReadFloat("pinataKillBlastForce", m_killBlastForce);
        m_killBlastRadius = data.ReadFloat("pinataKillBlastRadius", m_killBlastRadius);
        m_killBlastUpwards = data.ReadFloat("pinataKillBlastUpwards", m_killBlastUpwards);
    }

    /// <summary>Makes the colliders frictionless, so that contacts don't spin the pinata.</summary>
    void ApplyFrictionlessMaterial()
    {
        var colliders = Owner.GetAllBelow<Collider>(includeInactive: true);
        if (colliders.Count == 0) return;
        var material = new PhysicsMaterial
        {
            Name = Owner.Name + "_Frictionless",
            DynamicFriction = 0,
            StaticFriction = 0,
            Bounciness = colliders[0].Material != null ? colliders[0].Material!.Bounciness : 0,
            FrictionRule = CombineRule.Minimum,
            BounceRule = CombineRule.Minimum,
        };
        foreach (var collider in colliders) collider.Material = material;
    }

    /// <summary>Something began to touch the hanging body.</summary>
    public void OnBodyCollision(in Contact contact)
    {
        if (IsFrozenForStageSlide || Completed || contact.OtherBody == null) return;
        var other = contact.OtherBody.Owner;
        if (!m_firstContactExploded && !m_body.IsKinematic && contact.Points.Length > 0 && other.TryGet(out Obstacle? obstacle))
        {
            m_firstContactExploded = true;
            ApplyFirstContactExplosion(contact.Points[0].Position, obstacle);
        }

        if (other.Tag != "Ball" || !other.TryGet(out Ball? ball) || !m_countedBalls.Add(ball)) return;
        ReleaseBody();
        var direction = HitDirection(contact);
        // The contact itself has passed the ball's momentum on once.
        Push(direction, contact.RelativeVelocity.Length() * contact.OtherBody.Mass * MathF.Max(m_hitMomentumMultiplier - 1, 0));
        TakeHit();
    }

    /// <summary>A rocket flies through the pinata.</summary>
    /// <param name="round">The rocket's ball.</param>
    /// <param name="direction">Of the flight.</param>
    /// <param name="roundMass">The mass of a normal ball.</param>
    public void PierceStrike(Ball round, Vector3 point, Vector3 direction, float speed, float roundMass)
    {
        if (Completed || round == null || !m_countedBalls.Add(round)) return;
        ReleaseBody();
        if (direction.LengthSquared() > NoDirection)
            Push(Flatten(Vector3.Normalize(direction)), speed * roundMass * m_hitMomentumMultiplier);
        TakeHit();
    }

    void ReleaseBody()
    {
        m_returnAssistArmed = true;
        Level.ReleaseToysAround(Owner);
        if (!m_body.IsKinematic) return;
        m_body.IsKinematic = false;
        m_body.WakeUp();
    }

    void Push(Vector3 direction, float momentum)
    {
        if (momentum > 0) m_body.Velocity = Capped(m_body.Velocity + direction * (momentum / m_body.Mass));
    }

    Vector3 Capped(Vector3 velocity)
    {
        float speed = velocity.Length();
        return m_hitMaxSpeed > 0 && speed > m_hitMaxSpeed ? velocity * (m_hitMaxSpeed / speed) : velocity;
    }

    /// <summary>The direction of the hit, always pointing away from the ball.</summary>
    Vector3 HitDirection(in Contact contact)
    {
        var from = contact.Points.Length > 0 ? contact.Points[0].Position : contact.OtherBody!.Position;
        var direction = m_body.WorldCenterOfMass - from;
        if (contact.Impulse.LengthSquared() >= NoDirection)
            direction = Vector3.Dot(contact.Impulse, direction) < 0 ? -contact.Impulse : contact.Impulse;
        return direction.LengthSquared() < NoDirection ? Vector3.Zero : Flatten(Vector3.Normalize(direction));
    }

    /// <summary>Turns a direction towards the horizontal.</summary>
    Vector3 Flatten(Vector3 direction)
    {
        float across = MathF.Sqrt(direction.X * direction.X + direction.Z * direction.Z);
        if (across * across <= NoDirection) return direction;
        var (rise, run) = MathF.SinCos(MathF.Atan2(direction.Y, across) * (1 - Math.Clamp(m_hitFlatten, 0, 1)));
        return new Vector3(direction.X / across * run, rise, direction.Z / across * run);
    }

    void TakeHit()
    {
        int hit = m_hitsTaken++, last = m_pinataParts.Count - 1;
        if (hit < last - 1)
        {
            BurstPart(hit);
            m_hitFeedback?.Play();
            return;
        }

        var center = last >= 0 && m_pinataParts[last] != null ? m_pinataParts[last].Position : m_body.Position;
        BurstPart(last - 1);
        BurstPart(last);
        Vfx.SpawnTransientFull(m_explosionVfx, center, Quaternion.Identity);
        m_explodeFeedback?.Play();
        ApplyKillBlast(center);
        Complete();
        StartRoutine(PullRopeOutAndVanish());
    }

    void BurstPart(int index)
    {
        if (index < 0 || index >= m_pinataParts.Count || m_pinataParts[index] == null) return;
        var part = m_pinataParts[index];
        if (index < m_partVfx.Count) Vfx.SpawnTransientFull(m_partVfx[index], part.Position, Quaternion.Identity, m_body.Owner);
        if (index < m_partVfxOnPinata.Count)
            Vfx.SpawnTransientFullAttached(m_partVfxOnPinata[index], part.Position, Quaternion.Identity, m_body.Owner);
        part.SetActive(false);
        part.Destroy();
    }

    IEnumerator PullRopeOutAndVanish()
    {
        var anchor = m_ropeAnchorA;
        if (anchor != null)
        {
            var start = anchor.Position;
            for (float time = 0; time < m_ropeExitDuration;)
            {
                time += Time.Delta;
                anchor.Position = start + new Vector3(0, m_ropeExitHeight * Mathx.SmoothStep(time / m_ropeExitDuration), 0);
                yield return null;
            }
        }

        Owner.Destroy();
    }

    /// <summary>Pushes all nearby bodies except the toy that was hit.</summary>
    void ApplyFirstContactExplosion(Vector3 center, Obstacle directHit)
    {
        float upwards = m_firstContactExplosionUpwards * LighterGameplay.UpwardsFactor;
        foreach (var collider in Around(
            center, m_firstContactExplosionForce, m_firstContactExplosionRadius, Layers.Mask("Obstacle"),
            "First-contact explosion", "obstacles"))
        {
            if (!TryGetPushed(collider, out var body) || !body.Owner.TryGet(out Obstacle? obstacle) || obstacle == directHit)
                continue;
            body.AddExplosion(m_firstContactExplosionForce, center, m_firstContactExplosionRadius, upwards);
        }

        EndBlast();
    }

    void ApplyKillBlast(Vector3 origin)
    {
        foreach (var collider in Around(
            origin, m_killBlastForce, m_killBlastRadius, ~Layers.Mask("Rope"), "Kill blast", "bodies"))
        {
            if (!TryGetPushed(collider, out var body) || body.IsKinematic) continue;
            body.AddExplosion(m_killBlastForce, origin, m_killBlastRadius, m_killBlastUpwards);
            SetOff(collider.Owner.GetAbove<Obstacle>(), origin, m_killBlastTriggerRange, m_killBlastTriggerSpeed);
        }

        EndBlast();
    }

    ReadOnlySpan<Collider> Around(Vector3 center, float force, float radius, int layers, string blast, string pushed)
    {
        if (force <= 0 || radius <= 0) return [];
        int count = Physics.OverlapSphere(center, radius, s_explosionBuffer, layers);
        if (count == s_explosionBuffer.Length)
            Log.Warning($"[Pinata] {blast} overlap filled its {count}-slot buffer at radius {radius} — {pushed} beyond it were "
                + "not pushed.");
        return s_explosionBuffer.AsSpan(0, count);
    }

    /// <summary>False for a collider that has no body, was pushed already or belongs to the pinata.</summary>
    bool TryGetPushed(Collider collider, [NotNullWhen(true)] out Rigidbody? body)
    {
        body = collider.Body;
        return body != null && body != m_body && s_blastHit.Add(body);
    }

    static void EndBlast()
    {
        s_blastHit.Clear();
        Array.Clear(s_explosionBuffer);
    }

    void RememberRest()
    {
        var body = m_body.Owner;
        m_restHeading = Heading(body.Forward);
        m_restLocal = body.LocalPosition;
        m_restUpLocal = Vector3.Transform(Vector3.UnitY, Quaternion.Conjugate(body.Rotation));
        m_body.MaxAngularSpeed = m_maxSpin;
    }

    /// <summary>Leaves rotation about the rope to the yaw spring.</summary>
    void ApplyTiltSpring()
    {
        var end = m_rope.GetEndSegment(1);
        if (m_tiltStiffness <= 0 || end == null) return;
        var along = Vector3.Transform(Vector3.UnitY, end.Rotation);
        var up = Vector3.Transform(m_restUpLocal, m_body.Rotation);
        var axis = Vector3.Cross(up, along);
        float sine = axis.Length();
        var push = sine > 1e-4f ? axis / sine * (MathF.Atan2(sine, Vector3.Dot(along, up)) * m_tiltStiffness) : Vector3.Zero;
        var turn = m_body.AngularVelocity - end.AngularVelocity;
        turn -= Vector3.Dot(turn, along) * along;
        m_body.AddTorque(push - turn * Damping(m_tiltStiffness, m_tiltDampingRatio), ForceMode.Acceleration);
    }

    void ApplyYawSpring()
    {
        var heading = Heading(Vector3.Transform(Vector3.UnitZ, m_body.Rotation));
        if (m_yawStiffness <= 0 || m_restHeading == default || heading == default) return;
        float angle = MathF.Atan2(Vector3.Cross(heading, m_restHeading).Y, Vector3.Dot(heading, m_restHeading));
        float push = angle * m_yawStiffness - m_body.AngularVelocity.Y * Damping(m_yawStiffness, m_yawDampingRatio);
        m_body.AddTorque(new Vector3(0, push, 0), ForceMode.Acceleration);
    }

    void ApplyReturnBoost()
    {
        if (m_returnAccel <= 0 || m_returnBoostDuration <= 0) return;
        var way = RestPosition - m_body.Position;
        float distance = way.Length();
        if (distance < 1e-4f) return;
        way /= distance;
        bool isReturning = distance >= m_returnBoostMinDistance && Vector3.Dot(m_body.Velocity, way) > 0;
        if (m_returnBoostLeft <= 0)
        {
            if (!isReturning || !m_returnAssistArmed) return;
            m_returnBoostLeft = m_returnBoostDuration;
            m_returnAssistArmed = false;
        }

        m_returnBoostLeft -= Time.PhysicsStep;
        var push = AlongSwing(way);
        float acceleration = -m_returnBrake * Vector3.Dot(m_body.Velocity, push) + (isReturning ? m_returnAccel : 0);
        m_body.Velocity = Capped(m_body.Velocity + push * (acceleration * Time.PhysicsStep));
    }

    /// <summary>Removes the component along the rope, which would only stretch it.</summary>
    Vector3 AlongSwing(Vector3 direction)
    {
        if (m_ropeAnchorA == null) return direction;
        var rope = m_ropeAnchorA.Position - m_body.Position;
        if (rope.LengthSquared() > NoDirection) rope = Vector3.Normalize(rope);
        var swing = direction - Vector3.Dot(direction, rope) * rope;
        return swing.LengthSquared() > NoDirection ? Vector3.Normalize(swing) : direction;
    }

    /// <summary>The camera looks along the z axis.</summary>
    void ApplyCameraGuard()
    {
        if (m_cameraGuardDistance <= 0 || m_cameraGuardStiffness <= 0) return;
        float excess = RestPosition.Z - m_cameraGuardDistance - m_body.Position.Z;
        if (excess <= 0) return;
        float push = excess * m_cameraGuardStiffness - MathF.Min(m_body.Velocity.Z, 0) * m_cameraGuardDamping;
        m_body.AddForce(new Vector3(0, 0, push), ForceMode.Acceleration);
    }

    static float Damping(float stiffness, float ratio) => 2 * ratio * MathF.Sqrt(stiffness);

    /// <summary>The horizontal heading of a direction; zero if it points straight up or down.</summary>
    static Vector3 Heading(Vector3 forward)
    {
        forward.Y = 0;
        return forward.LengthSquared() < NoDirection ? default : Vector3.Normalize(forward);
    }
}
