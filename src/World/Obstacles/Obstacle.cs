using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// A toy that the player has to knock off the tables. It counts as cleared once, when it reaches the floor or the water, breaks
/// or explodes. Special kinds override a few virtual members; most differ only in looks and weight.
/// </summary>
public class Obstacle : Entity
{
    const float GlobalMassMultiplier = 1.1f;
    const float LeastMass = 0.25f;

    /// <summary>Softer hits raise no dust.</summary>
    const float ImpactVfxMinSpeed = 10;

    /// <summary>A thing that is no ball must hit this squarely to set an explosive toy off.</summary>
    const float HeadOn = 0.6f;

    /// <summary>Seconds from touching a table to checking whether the toy sank into it.</summary>
    const float TableCheckDelay = 0.1f;

    /// <summary>Minimum delay in seconds, so that a toy never explodes inside the blast that triggers it.</summary>
    const float LeastDelay = 0.01f;

    /// <summary>The share of the toy's own speed that its pieces take along.</summary>
    const float InheritedSpeed = 0.5f;

    static readonly List<Obstacle> s_alive = new(128);
    static readonly List<Collider> s_colliders = new(32);
    static bool s_maintainContactGraph = true;
    static int s_platformLayer;

    /// <summary>In cells along the toy's own axes.</summary>
    [Authored] Vector3 m_size = Vector3.One;

    /// <summary>Hits set it off instead of breaking it.</summary>
    [Authored] bool m_explodes;

    /// <summary>Only for toys that players take for another kind than their <see cref="Type"/>.</summary>
    [Authored] ToyKind? m_kind;

    [Authored] ObstacleCommon? m_common;

    /// <summary>Turn the toy by a random number of quarters. Only for those that are as wide as they are deep.</summary>
    [Authored] bool m_applyRandomRotation = true;

    /// <summary>Mass per cell.</summary>
    [Authored] float m_density = 1;

    [Authored] float m_additiveMass;

    /// <summary>Marks the centre of mass if it is not the middle.</summary>
    [Authored] SceneObject? m_centerOfMass;

    /// <summary>Take the inertia of a solid body of the collider's shape.</summary>
    [Authored] bool m_useAnalyticInertia = true;

    [Authored] float m_dynamicFriction = 0.6f;
    [Authored] float m_staticFriction = 0.6f;
    [Authored] CombineRule m_frictionCombine;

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

    /// <summary>Shown where something hits hard.</summary>
    [Authored] SceneObject? m_impactEffect;

    /// <summary>Shown when the toy explodes.</summary>
    [Authored] SceneObject? m_explosionEffect;

    /// <summary>The size of that effect, once in the middle of the toy; 0 shows one for each cell.</summary>
    [Authored] float m_explosionScale;

    /// <summary>The splash where the toy falls into water; defaults to the water's own.</summary>
    [Authored] WaterSplash? m_waterSplash;

    LevelPhysics? m_levelPhysics;
    PierceHit m_pierce = new();
    int m_aliveIndex = -1;
    int m_tableContacts;
    bool m_isSetUp;

    public Obstacle() => (Contacts, Ride) = (new ToyContacts(this), new TableRide(this));

    /// <summary>All enabled obstacles, in unstable order.</summary>
    public static IReadOnlyList<Obstacle> Alive => s_alive;

    /// <summary>
    /// Whether touching toys are tracked. If not, blasts push all alike, and stacks don't ride with their tables.
    /// </summary>
    public static bool MaintainContactGraph
    {
        get => s_maintainContactGraph;
        set
        {
            if (s_maintainContactGraph == value) return;
            s_maintainContactGraph = value;
            foreach (var obstacle in s_alive) obstacle.Contacts.ForgetToys();
        }
    }

    /// <summary>The layer of all toys; known once the first one was set up.</summary>
    internal static int ObstacleLayer { get; private set; }

    public virtual ObstacleType Type => ObstacleType.None;

    /// <summary>Null for toys without a type.</summary>
    public ToyKind? Kind => m_kind != null ? m_kind : ToyKind.Of(Type);

    /// <summary>The toy has counted as cleared. It never comes back.</summary>
    public bool Completed { get; private set; }

    /// <summary>Null once the toy is broken.</summary>
    public Rigidbody? Body { get; private set; }

    public ObstacleCommon? Common => m_common;

    /// <summary>In cells along the toy's own axes.</summary>
    public virtual Vector3 Size => m_size;

    public bool Explodes => m_explodes;

    public WaterSplash? WaterSplash => m_waterSplash;

    public float LargestExtent
    {
        get
        {
            var extents = Vector3.Abs(Owner.LocalScale) * Size;
            return MathF.Max(extents.X, MathF.Max(extents.Y, extents.Z));
        }
    }

    /// <summary>Shows the toy as long as it is whole.</summary>
    public SceneObject? RendererRoot => m_common != null ? m_common.Renderer : null;

    /// <summary>The toy belongs to a stage that waits or slides in: nothing can happen to it.</summary>
    public bool IsFrozenForStageSlide => Level.IsHeld(Owner);

    /// <summary>A rocket sets the toy off instead of boring through.</summary>
    public virtual bool DetonatesOnPierce => false;

    /// <summary>If false, an explosive toy lands whole and is still cleared.</summary>
    public virtual bool DetonatesOnGround => true;

    public virtual bool DetonatesOnNonBallImpact => true;

    public virtual bool SinksInSand => true;

    /// <summary>When to look whether the toy is stuck in a table, on the physics clock.</summary>
    public float TableCheckAt { get; set; } = float.MaxValue;

    internal ToyContacts Contacts { get; }

    internal TableRide Ride { get; }

    /// <summary>The explosion's effect takes as long as it needs, instead of a second.</summary>
    public virtual bool ExplosionVfxPlaysOut => false;

    public override void OnCreate()
    {
        if (m_common == null) m_common = Get<ObstacleCommon>();
        Body = Get<Rigidbody>();
        if (m_applyRandomRotation) TurnRandomly();
    }

    public override void OnEnable()
    {
        m_aliveIndex = s_alive.Count;
        s_alive.Add(this);
    }

    /// <summary>Swap-remove: the last entry takes the free index, so no search is needed.</summary>
    public override void OnDisable()
    {
        if (m_aliveIndex < 0) return;
        var last = s_alive[^1];
        s_alive[m_aliveIndex] = last;
        last.m_aliveIndex = m_aliveIndex;
        s_alive.RemoveAt(s_alive.Count - 1);
        m_aliveIndex = -1;
    }

    public override void OnStart() => SetUpPhysics();

    /// <summary>Whatever else destroys a toy clears it, as long as its level goes on: nobody could clear it any more.</summary>
    public override void OnDestroy()
    {
        LeaveNeighbours();
        if (Owner.GetAbove<Level>(includeInactive: true) != null) Complete();
    }

    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        data["randomYaw"] = m_applyRandomRotation;
        m_levelPhysics?.Write(data, m_useAnalyticInertia);
    }

    /// <summary>Only a level that gives a mass overrides the physics.</summary>
    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_applyRandomRotation = data.ReadBool("randomYaw", m_applyRandomRotation);
        if (!data.ContainsKey("physicsMass")) return;
        m_levelPhysics ??= new LevelPhysics();
        m_levelPhysics.Read(data);
        m_useAnalyticInertia = data.ReadBool("physicsAnalyticInertia", m_useAnalyticInertia);
    }

    public float ComputeMass()
    {
        var extents = Owner.LocalScale * m_size;
        return MathF.Max((m_additiveMass + m_density * extents.X * extents.Y * extents.Z) * GlobalMassMultiplier, LeastMass);
    }

    void TurnRandomly() =>
        Owner.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitY, Rng.Shared.Below(4) * MathF.PI / 2);

    /// <summary>Once, before the toy first moves or is touched.</summary>
    void SetUpPhysics()
    {
        if (m_isSetUp) return;
        m_isSetUp = true;
        Contacts.BeginFlight();
        (ObstacleLayer, s_platformLayer) = (Layers.Find("Obstacle"), Layers.Find("LevelPlatform"));
        if (m_common != null)
        {
            if (m_common.BrokenPiecesRoot != null) m_common.BrokenPiecesRoot.SetActive(false);
            if (m_common.PierceBrokenPiecesRoot != null) m_common.PierceBrokenPiecesRoot.SetActive(false);
        }

        m_levelPhysics?.ScaleColliders(CollidersBelow(includeInactive: false));
        if (Body != null) ToyPhysics.SetUp(Body, ComputeMass(), m_levelPhysics, m_centerOfMass, m_useAnalyticInertia);
        var material = ToyPhysics.CreateMaterial(
            Owner.Name, m_dynamicFriction, m_staticFriction, m_frictionCombine, m_levelPhysics);
        foreach (var collider in CollidersBelow(includeInactive: true)) collider.Material = material;
    }

    /// <summary>The list is reused by the next call.</summary>
    List<Collider> CollidersBelow(bool includeInactive)
    {
        s_colliders.Clear();
        Owner.GetAllBelow(s_colliders, includeInactive);
        return s_colliders;
    }

    public bool IsTouchingAnything() => Contacts.IsTouchingAnything;

    /// <summary>The toy's stage begins: what it touched on the way doesn't count.</summary>
    public void ResetContactState() => Contacts.Reset();

    /// <summary>Adds a toy and all toys connected to it by contacts.</summary>
    public static void CollectTouchGroup(Obstacle? start, ISet<Obstacle> result)
    {
        if (start != null) ToyContacts.CollectGroup(start, result);
    }

    /// <summary>
    /// Gives the toys on a platform its change of speed, those on top of others too. Friction alone would lag behind, and
    /// towers would topple.
    /// </summary>
    /// <param name="push">In units a second squared.</param>
    /// <param name="turnPush">In radians a second squared.</param>
    /// <param name="turn">In radians a second.</param>
    public static void StabilizeIsland(Platform platform, Vector3 push, Vector3 turnPush, Vector3 turn, Vector3 center) =>
        TableRide.TakeAlong(s_alive, platform, push, turnPush, turn, center);

    private protected void LeaveNeighbours() => Contacts.LeaveNeighbours();

    public override void OnContactBegin(in Contact contact)
    {
        SetUpPhysics();
        bool wasAirborne = Contacts.BeginTouch(contact);
        if (IsFrozenForStageSlide) return;
        var impact = new Impact(contact, wasAirborne);
        if (!impact.IsGround) impact.IsOtherStage = LeftItsStage(contact.Other.Owner);
        if (impact.IsBall) ReleaseLevel(impact);
        if (impact.Layer == s_platformLayer) WatchTable();
        impact.Boost = TakeBallBoost(impact);
        if (!impact.IsGround) LimitRise();
        Contacts.Meet(contact);
        if (m_explodes) HitExplosive(impact);
        else Hit(impact);
    }

    public override void OnContactEnd(in Contact contact)
    {
        if (m_tableContacts > 0 && contact.Other.Owner.Layer == s_platformLayer) m_tableContacts--;
        Contacts.Part(contact);
    }

    bool LeftItsStage(SceneObject other) =>
        !Completed && LevelInPlay.Current != null && LevelInPlay.Current.IsOnOtherStage(Owner, other);

    /// <summary>The first hit sets toys free that the level held still.</summary>
    void ReleaseLevel(in Impact impact)
    {
        bool wasHeld = Body != null && Body.IsKinematic;
        Level.ReleaseToysAround(Owner);
        if (wasHeld && !Body!.IsKinematic) impact.MakeUpForHold(Body);
    }

    void WatchTable()
    {
        m_tableContacts++;
        if (TableCheckAt == float.MaxValue) TableCheckAt = (float)Time.PhysicsNow + TableCheckDelay;
    }

    /// <summary>Checks whether the toy sank into a table; the check repeats after it was lifted out.</summary>
    public void CheckStuckInTable()
    {
        TableCheckAt = float.MaxValue;
        if (m_tableContacts > 0 && Body != null && !Body.IsKinematic && TableRescue.LiftOutOfTable(Body))
            TableCheckAt = (float)Time.PhysicsNow + TableCheckDelay;
    }

    /// <summary>A ball that a bouncer sped up pushes harder than its own weight would. Returns the factor.</summary>
    float TakeBallBoost(in Impact impact)
    {
        var ball = impact.Ball;
        if (ball == null || ball.ImpactScale <= 1) return 1;
        ball.NotifyImpactBoostUsed();
        var first = impact.Contact.Points[0];
        if (Body != null && !Body.IsKinematic && TakesBallImpactBoost(first))
            Body.AddForceAt(impact.Contact.Impulse * (ball.ImpactScale - 1), first.Position, ForceMode.Impulse);
        return ball.ImpactScale;
    }

    /// <summary>Whether a ball that a bouncer sped up pushes the toy harder there.</summary>
    public virtual bool TakesBallImpactBoost(in ContactPoint contact) => true;

    /// <summary>Caps the upward speed, so that hits don't throw toys off the screen.</summary>
    void LimitRise()
    {
        if (Body == null || LevelInPlay.Current == null) return;
        float most = LevelInPlay.Current.ObstacleMaxYSpeed;
        if (Body.Velocity.Y > most) Body.Velocity = Body.Velocity with { Y = most };
    }

    /// <summary>
    /// A toy that rests on a table only rattles. A ball's hit has sound and particles, and the ground destroys it.
    /// </summary>
    void Hit(in Impact impact)
    {
        bool isBump = !impact.IsOtherStage && (impact.Layer == ObstacleLayer || !(impact.IsBall || impact.IsGround));
        if (isBump)
        {
            Bump(impact.Speed);
            return;
        }

        PlayHit(impact.Speed);
        if (impact.Sand == null) ShowImpact(impact);
        if (Completed || !(impact.IsEnd || impact.IsShotInMidair)) return;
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
        float blastSpeed = Body != null && !Body.IsKinematic
            ? impact.Boost * impact.Contact.Impulse.Length() / Body.Mass
            : impact.Speed;
        var sand = impact.Sand;
        if (!Completed && sand != null && SinksInSand && RendererRoot != null && SandKeepsWhole(sand))
        {
            PlayHit(impact.Speed);
            Complete();
            if (!sand.Catch(this, impact.Point, impact.Speed)) ExplodeOnImpact(impact, blastSpeed);
        }
        else if (!Completed && impact.IsGround && !DetonatesOnGround)
        {
            PlayHit(impact.Speed);
            ShowImpact(impact);
            Complete();
            OnLandedWholeOnFloor(impact.Speed);
        }
        else if (!Completed && (impact.IsEnd || IsDetonatedBy(impact))) ExplodeOnImpact(impact, blastSpeed);
    }

    bool IsDetonatedBy(in Impact impact)
    {
        if (impact.IsBall) return impact.Speed >= m_explodeMinSpeed;
        if (!DetonatesOnNonBallImpact || impact.Speed < m_explodeMinSpeed * m_explodeNonBallSpeedMultiplier) return false;
        return MathF.Abs(Vector3.Dot(Vector3.Normalize(impact.Contact.RelativeVelocity), impact.Normal)) > HeadOn;
    }

    void ExplodeOnImpact(in Impact impact, float blastSpeed)
    {
        Explode(StrengthOf(impact.Speed), blastSpeed);
        if (impact.Sand != null) impact.Sand.OnGroundExplosion(Owner.Position);
    }

    /// <summary>An explosive toy that falls on sand may sink in whole.</summary>
    public virtual bool SandKeepsWhole(SandGround sand) => false;

    /// <summary>Called for an explosive toy that landed without exploding.</summary>
    protected virtual void OnLandedWholeOnFloor(float impactSpeed) { }

    private protected void PlayHit(float speed)
    {
        if (m_common != null) m_common.HitFeedback?.Play(StrengthOf(speed));
    }

    void Bump(float speed)
    {
        if (m_common == null || m_collisionHapticMinSpeed <= 0 || speed < m_collisionHapticMinSpeed) return;
        m_common.PlayBump(StrengthOf(speed) * m_collisionHapticStrengthMultiplier);
    }

    float StrengthOf(float speed) => LevelInPlay.ImpactStrength(speed, Owner.Position);

    void ShowImpact(in Impact impact)
    {
        if (impact.Speed <= ImpactVfxMinSpeed) return;
        var effect = ImpactVfxFor(new ContactPoint(impact.Point, impact.Normal));
        var shown = Vfx.SpawnTransient(effect, impact.Point, Angles.LookRotation(-impact.Normal, Vector3.UnitY));
        ToyColorVfx.Apply(shown, RendererRoot);
    }

    protected virtual SceneObject? ImpactVfxFor(in ContactPoint contact) => m_impactEffect;

    /// <summary>A ball of that speed doesn't bounce off, but breaks the toy and flies on.</summary>
    public virtual bool BallPunchesThrough(float impactSpeed) => m_explodes && impactSpeed >= m_explodeMinSpeed;

    /// <param name="punch">The toy's position in the row of toys passed, from 1.</param>
    public float PunchThroughRetention(int punch) =>
        m_punchThroughRetention.Length == 0 ? 1 : m_punchThroughRetention[Math.Min(punch, m_punchThroughRetention.Length) - 1];

    /// <summary>A rocket bores through the toy, which comes apart slice by slice.</summary>
    /// <param name="strength">Of the feedback, from 0 to 1.</param>
    /// <param name="hit">Where and how.</param>
    /// <param name="impactSpeed">Makes the effect of an explosive toy stronger.</param>
    public void PierceBreak(float strength, in PierceHit hit, float impactSpeed)
    {
        if (IsFrozenForStageSlide || Completed) return;
        m_pierce = hit;
        if (m_explodes || m_common == null || m_common.BrokenPiecesRoot == null)
        {
            DetonateVisual(strength, null, true, 1, impactSpeed);
            return;
        }

        Complete();
        SpawnBroken(strength, burst: false, pierce: true);
    }

    /// <summary>Replaces the broken toy by its pieces. One that has none explodes.</summary>
    /// <param name="strength">Of the feedback, from 0 to 1.</param>
    /// <param name="burst">The pieces fly apart from the middle.</param>
    /// <param name="pierce">A rocket bored through: the pieces come loose slice by slice.</param>
    protected virtual void SpawnBroken(float strength, bool burst, bool pierce)
    {
        if (m_common == null || m_common.BrokenPiecesRoot == null)
        {
            Explode(1, -1);
            return;
        }

        var pieces = m_common.BrokenPieces;
        var inherited = Body != null ? Body.Velocity * InheritedSpeed : Vector3.Zero;
        var ripple = pierce ? new PierceRipple(this, m_common, m_pierce, inherited) : null;
        ripple?.StandIn();
        LeavePhysics();
        if (m_common.Renderer != null) m_common.Renderer.SetActive(false);
        (ripple != null ? ripple.Root : m_common.BrokenPiecesRoot).SetActive(true);
        m_common.ExplodeFeedback?.Play(strength);
        if (ripple != null) ripple.PlayAsync().Forget();
        else m_common.ScatterPieces(Owner.Position, inherited, burst);
        new DebrisRetirement(this, pieces, ripple).RunAsync().Forget();
    }

    /// <param name="strength">Of the feedback, from 0 to 1.</param>
    /// <param name="impactSpeed">Of what set it off; -1 if nothing hit it.</param>
    public virtual void Explode(float strength, float impactSpeed) => Vanish(strength, null, true, 1, impactSpeed);

    /// <summary>Removes the toy with an effect; not while its stage waits.</summary>
    /// <param name="effect">In place of the toy's own.</param>
    /// <param name="effectPerCell">One for each cell, or one in the middle.</param>
    /// <inheritdoc cref="Explode"/>
    public void Vanish(float strength, SceneObject? effect, bool effectPerCell, float effectScale, float impactSpeed)
    {
        if (!IsFrozenForStageSlide) DetonateVisual(strength, effect, effectPerCell, effectScale, impactSpeed);
    }

    /// <summary>Sets an explosive toy off after a while, if the attempt still runs and the toy still stands.</summary>
    public static async Promise WaitAndTriggerAsync(Obstacle obstacle, float delay)
    {
        string? session = CurrentAttempt.Id;
        await Promise.Wait(delay);
        if (session == CurrentAttempt.Id && obstacle != null && !obstacle.Completed) obstacle.Explode(1, -1);
    }

    /// <summary>A blast reaches a toy that may explode, too.</summary>
    /// <param name="range">Whatever is further away stays whole.</param>
    /// <param name="speed">How fast the fire gets there.</param>
    private protected void SetOff(Obstacle? other, Vector3 center, float range, float speed)
    {
        if (other == null || other == this || !other.m_explodes || other.Completed) return;
        float distance = Vector3.Distance(center, other.Owner.Position);
        if (distance <= range) WaitAndTriggerAsync(other, MathF.Max(distance / MathF.Max(speed, 0.01f), LeastDelay)).Forget();
    }

    /// <summary>A toy that explodes is gone at once.</summary>
    void DetonateVisual(float strength, SceneObject? effect, bool effectPerCell, float effectScale, float impactSpeed)
    {
        if (m_common != null) m_common.ExplodeFeedback?.Play(strength);
        if (!effectPerCell)
            ExplosionVfx.Spawn(effect != null ? effect : m_explosionEffect, this, Owner.Position, effectScale, impactSpeed);
        else if (effect != null) ExplosionVfx.SpawnPerCell(effect, this, impactSpeed);
        else ShowExplosion(impactSpeed);
        Remove();
    }

    private protected void ShowExplosion(float impactSpeed)
    {
        if (m_explosionScale > 0) ExplosionVfx.Spawn(m_explosionEffect, this, Owner.Position, m_explosionScale, impactSpeed);
        else ExplosionVfx.SpawnPerCell(m_explosionEffect, this, impactSpeed);
    }

    /// <summary>The toy left the board; it is cleared and removed.</summary>
    public void FallOff() => Remove();

    /// <summary>Every toy that leaves nothing behind ends here, whatever ended it.</summary>
    private protected virtual void Remove()
    {
        Complete();
        foreach (var collider in CollidersBelow(includeInactive: true)) collider.Enabled = false;
        LeaveNeighbours();
        Owner.Destroy();
    }

    /// <summary>True if the toy goes on as a floating body.</summary>
    public virtual bool EnterWater(float impactSpeed, bool breakOnImpact, bool detonateExploders)
    {
        if (Completed) return Body != null;
        float strength = StrengthOf(impactSpeed);
        if (m_explodes && detonateExploders)
        {
            Explode(strength, impactSpeed);
            return false;
        }

        Complete();
        if (m_explodes || !breakOnImpact || m_common == null || m_common.BrokenPiecesRoot == null) return Body != null;
        SpawnBroken(strength, burst: true, pierce: false);
        return false;
    }

    /// <summary>The sand takes the toy over as it falls. False if there is nothing that could sink in.</summary>
    public bool BeginSandLanding(out Vector3 velocity, out Vector3 angularVelocity, bool keepCollisions)
    {
        velocity = angularVelocity = Vector3.Zero;
        if (RendererRoot == null) return false;
        if (Body != null)
        {
            (velocity, angularVelocity) = (Body.Velocity, Body.AngularVelocity);
            Body.Velocity = Body.AngularVelocity = Vector3.Zero;
            Body.IsKinematic = true;
            Body.IsInterpolated = false;
        }

        if (!keepCollisions) EndSandCollisions();
        return true;
    }

    public void EndSandCollisions() => LeavePhysics();

    /// <summary>Counts the toy as cleared. Idempotent.</summary>
    protected void Complete()
    {
        if (Completed) return;
        Completed = true;
        if (LevelInPlay.Current != null) LevelInPlay.Current.NotifyGroundHit(this);
    }

    /// <summary>Takes the toy out of all collisions.</summary>
    void LeavePhysics()
    {
        if (Body != null) Body.Destroy();
        foreach (var collider in CollidersBelow(includeInactive: false)) collider.Enabled = false;
        LeaveNeighbours();
    }
}
