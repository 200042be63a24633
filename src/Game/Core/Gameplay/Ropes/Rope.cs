using System.Numerics;
using Engine.Drawing;
using Engine.Physics;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>
/// A rope of jointed links. Each end hangs from an anchor, from a body that moves, or from nothing. It is rebuilt each time it is
/// enabled, so set its ends before enabling it.
/// </summary>
public sealed partial class Rope : Component, IRopeTubeSource
{
    /// <summary>From this scale on the links simply fall.</summary>
    const float FullGravity = 0.999f;

    readonly RopeEnd[] m_ends = [new(), new()];
    readonly List<RopeSegment> m_segments = new(MostSegments);

    [Authored] SceneObject? m_endA;
    [Authored] SceneObject? m_endB;

    /// <summary>How much longer the rope is than the distance between its ends.</summary>
    [Authored] float m_extraLength;

    /// <summary>Rope that is only drawn, up from end A's anchor, to leave the screen instead of ending in the air.</summary>
    [Authored] float m_visualExtensionA;

    [Authored] int m_segmentCount = 8;
    [Authored] float m_ropeRadius = 0.06f;

    /// <summary>Not much lighter than what hangs on the rope, or the rope stretches.</summary>
    [Authored] float m_segmentMass = 1.5f;

    /// <summary>The links don't give way at all, which trades sag for tension.</summary>
    [Authored] bool m_rigidLinks;

    [Authored] float m_linearSpring = 300000;
    [Authored] float m_linearDamper = 6000;

    /// <summary>The most that two links can separate under load; 0 for no limit.</summary>
    [Authored] float m_maxStretch = 0.05f;

    /// <summary>Turns the links back to how they were laid out: 0 is a slack chain, a few thousand a taut cable.</summary>
    [Authored] float m_bendSpring = 2000;

    [Authored] float m_bendDamper = 100;
    [Authored] int m_solverIterations = 60;
    [Authored] int m_solverVelocityIterations = 20;
    [Authored] float m_linearDamping = 1;
    [Authored] float m_angularDamping = 1;

    /// <summary>
    /// How much a load's mass is scaled towards a link's at its joint; at 0 a heavy load makes the rope unstable.
    /// </summary>
    [Authored] float m_loadMassEqualization = 1;

    /// <summary>
    /// The share of gravity that pulls at the rope itself. A rope between toys needs 0: it neither sags nor draws them
    /// together, yet feels hits.
    /// </summary>
    [Authored] float m_segmentGravityScale;

    /// <summary>The rope stays as it was laid out until something touches it.</summary>
    [Authored] bool m_sleepOnSpawn = true;

    [Authored] float m_maxAngularVelocity = 2;
    [Authored] float m_maxLinearVelocity = 5;
    [Authored] Mesh? m_segmentMesh;
    [Authored] Material? m_ropeMaterial;

    /// <summary>For a ball that sets the rope swinging.</summary>
    [Authored] Feedback? m_hitFeedback;

    public float ExtraLength { get => m_extraLength; set => m_extraLength = value; }

    public override void OnEnable() => Build();

    public override void OnDisable() => ClearSegments();

    public override void OnPhysicsStep()
    {
        foreach (var end in m_ends)
        {
            if (end.HasLostBody) end.Sever();
        }

        if (!Physics.IsSteppedByScript && m_segmentGravityScale is > 0 and < FullGravity) ApplyScaledGravity();
    }

    /// <summary>Ties an end to a body that moves. Ends are numbered: 0 is A, 1 is B.</summary>
    /// <param name="localOffset">From the body's position, in world axes.</param>
    public void SetDynamicEnd(int end, Rigidbody? body, Vector3 localOffset)
    {
        var target = End(end);
        (target.DynamicBody, target.Offset) = (body, localOffset);
    }

    public void SetFreeEnd(int end, bool free) => End(end).IsFree = free;

    /// <summary>The link at an end; null while the rope is switched off.</summary>
    public Rigidbody? GetEndSegment(int end) => m_segments.Count == 0 ? null : m_segments[end == 0 ? 0 : ^1].Body;

    /// <summary>The point in the world that an end hangs from.</summary>
    public Vector3 AttachPointWorld(int end)
    {
        var target = End(end);
        if (target.DynamicBody != null) return target.DynamicBody.Owner.ToWorld(target.LocalOffset);
        var anchor = AnchorOf(end);
        return anchor != null ? anchor.Position : Owner.Position;
    }

    RopeEnd End(int end) => m_ends[end == 0 ? 0 : 1];

    SceneObject? AnchorOf(int end) => end == 0 ? m_endA : m_endB;

    void ApplyScaledGravity()
    {
        var pull = Physics.Gravity * m_segmentGravityScale;
        foreach (var segment in m_segments)
        {
            if (segment != null && !segment.Body.IsSleeping) segment.Body.AddForce(pull, ForceMode.Acceleration);
        }
    }
}
