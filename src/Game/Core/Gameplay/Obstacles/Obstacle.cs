using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>
/// A toy that the player has to knock off the tables. It counts as cleared once, when it reaches the floor or the water, breaks
/// or explodes. Special kinds override a few virtual members; most differ only in looks and weight.
/// </summary>
public partial class Obstacle : Entity
{
    static readonly List<Obstacle> s_alive = new(128);

    /// <summary>In cells along the toy's own axes.</summary>
    [Authored] Vector3 m_size = Vector3.One;

    /// <summary>Hits set it off instead of breaking it.</summary>
    [Authored] bool m_explodes;

    [Authored] ObstacleCommon? m_common;

    /// <summary>The splash where the toy falls into water; defaults to the water's own.</summary>
    [Authored] WaterSplash? m_waterSplash;

    int m_aliveIndex = -1;
    bool m_completed;

    static Obstacle() => FreshStart.Add(static () =>
    {
        s_alive.Clear();
        MaintainContactGraph = true;
        s_nextBumpSound = 0;
    });

    /// <summary>All enabled obstacles, in unstable order.</summary>
    public static IReadOnlyList<Obstacle> Alive => s_alive;

    public virtual ObstacleType Type => ObstacleType.None;

    /// <summary>The toy has counted as cleared. It never comes back.</summary>
    public bool Completed => m_completed;

    /// <summary>Null once the toy is broken.</summary>
    public Rigidbody? Body => m_body;

    public ObstacleCommon? Common => m_common;

    public Vector3 Size => m_size;

    public bool Explodes => m_explodes;

    public WaterSplash? WaterSplash => m_waterSplash;

    public float LargestExtent
    {
        get
        {
            var extents = Vector3.Abs(Owner.LocalScale) * m_size;
            return MathF.Max(extents.X, MathF.Max(extents.Y, extents.Z));
        }
    }

    /// <summary>Shows the toy as long as it is whole.</summary>
    public SceneObject? RendererRoot => m_common != null ? m_common.Renderer : null;

    /// <summary>The toy belongs to a stage that waits or slides in: nothing can happen to it.</summary>
    public bool IsFrozenForStageSlide => Level.IsHeld(Owner);

    public override void OnCreate()
    {
        if (m_common == null) m_common = Get<ObstacleCommon>();
        m_body = Get<Rigidbody>();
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

    public override void OnDestroy() => LeaveNeighbours();
}
