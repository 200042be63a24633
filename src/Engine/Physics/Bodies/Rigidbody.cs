using Engine.Objects;

namespace Engine.Physics;

/// <summary>
/// Makes an object a rigid body. All colliders on and below the object belong to it, down to the next body. Moving the object, or
/// an ancestor, carries the body along and leaves its velocity alone.
/// </summary>
public sealed partial class Rigidbody : Component
{
    static readonly List<Collider> s_below = [];

    bool m_isKinematic;
    bool m_collides = true;

    /// <summary>Moved by script only: it pushes others and nothing pushes it.</summary>
    [Authored]
    public bool IsKinematic
    {
        get => m_isKinematic;
        set
        {
            if (m_isKinematic == value) return;
            m_isKinematic = value;
            if (Live != null) ApplyKind(Live);
        }
    }

    [Authored]
    public bool UsesGravity { get; set; } = true;

    /// <summary>Draws the object between its last two physics poses, for smooth motion at any frame rate.</summary>
    [Authored]
    public bool IsInterpolated { get; set; }

    /// <summary>
    /// Continuous collision detection: sweeps along the path, so that a fast body doesn't tunnel through thin ones.
    /// </summary>
    [Authored]
    public bool IsSwept { get; set; }

    /// <summary>For projectiles: gets a new contact's callback first, while what it hit is still whole.</summary>
    public bool ReceivesContactsFirst { get; set; }

    /// <summary>Off: the body passes through everything, and queries don't find it.</summary>
    [Authored]
    public bool Collides
    {
        get => m_collides;
        set
        {
            if (m_collides == value) return;
            m_collides = value;
            CallColliders();
        }
    }

    /// <summary>Layers that this body passes through, regardless of the global layer matrix.</summary>
    [Authored]
    public LayerMask ExcludedLayers { get; set; }

    /// <summary>The share of speed lost in a second, roughly.</summary>
    [Authored]
    public float LinearDamping { get; set; }

    [Authored]
    public float AngularDamping { get; set; } = 0.05f;

    [Authored]
    public float MaxLinearSpeed { get; set; } = float.PositiveInfinity;

    /// <summary>In radians a second.</summary>
    [Authored]
    public float MaxAngularSpeed { get; set; } = Physics.DefaultMaxAngularSpeed;

    /// <summary>How fast the body is pushed out of what it overlaps.</summary>
    [Authored]
    public float MaxDepenetrationSpeed { get; set; } = Physics.DefaultMaxDepenetrationSpeed;

    /// <summary>Only stored: the solver uses <see cref="Physics.SolverIterations"/> for all bodies.</summary>
    [Authored]
    public int SolverIterations { get; set; } = Physics.SolverIterations;

    /// <summary>As <see cref="SolverIterations"/>, for <see cref="Physics.VelocitySolverIterations"/>.</summary>
    [Authored]
    public int VelocitySolverIterations { get; set; } = Physics.VelocitySolverIterations;

    /// <summary>The solver's body, while the component is running.</summary>
    internal PhysicsBody? Live { get; private set; }

    public override void OnEnable()
    {
        Live = new PhysicsBody(Owner, this);
        ApplyKind(Live);
        ApplyMass(Live);
        BeginPlace();
        CallColliders();
    }

    public override void OnDisable() => Leave();

    internal override void MarkDestroyed()
    {
        base.MarkDestroyed();
        Leave();
    }

    /// <summary>Takes the body out of the physics; its colliders look for another one.</summary>
    void Leave()
    {
        if (Live == null) return;
        var live = Live;
        Live = null;
        while (live.Colliders.Count > 0)
        {
            var collider = live.Colliders[^1];
            collider.Leave();
            collider.NoteChange();
        }

        live.End();
        (m_velocity, m_angularVelocity) = (default, default);
    }

    void CallColliders()
    {
        if (Live == null) return;
        s_below.Clear();
        Owner.GetAllBelow(s_below);
        foreach (var collider in s_below) collider.NoteChange();
    }
}
