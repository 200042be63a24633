/*
 * Lets a pointer tie ropes in two presses. The first press makes a rope from the hand to the thing
 * or rope that was hit, and keeps it in m_activeRope. The second moves the rope's start from the
 * hand to the new target and clears the field. OnUpdate handles the pointer before the length
 * keys, so a rope tied off in this update is no longer resized.
 */
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Input;
using Engine.Maths;

namespace AdvancedRope.TEST;

/// <summary>The pointer takes a rope from one thing and ties it to the next; Q makes it longer, E shorter.</summary>
public sealed class RopeConnectorTest : Component
{
    const float Reach = 100;

    /// <summary>Where new ropes begin.</summary>
    [Authored] SceneObject m_handTransform = null!;

    /// <summary>Shows what the pointer points at.</summary>
    [Authored] SceneObject m_hitPoint = null!;

    [Authored] int m_maxRopeNodeCount = 23;
    [Authored] int m_minRopeNodeCount = 4;

    RopeController m_ropeController = null!;

    /// <summary>The rope in hand.</summary>
    VerletRopeGenerator? m_activeRope;

    public override void OnCreate() => m_ropeController = Get<RopeController>()!;

    public override void OnUpdate()
    {
        if (Camera.Main != null) Point(Camera.Main.ScreenToRay(PlayerInput.PointerPosition), WasPressed());
        if (m_activeRope == null) return;
        if (PlayerInput.IsDown(Key.Q)) RopeController.IncreaseRopeLength(m_activeRope, m_maxRopeNodeCount);
        if (PlayerInput.IsDown(Key.E)) RopeController.DecreaseRopeLength(m_activeRope, m_minRopeNodeCount);
    }

    static bool WasPressed()
    {
        foreach (var touch in PlayerInput.Touches)
        {
            if (touch.Phase == TouchPhase.Began) return true;
        }

        return false;
    }

    void Point(in Ray ray, bool isPressed)
    {
        bool hitsThing = Physics.Raycast(ray, out var thing, Reach), hitsRope = VerletPhysics.Raycast(ray, out var rope, Reach);
        // The nearer hit wins: a thing at 5 beats a rope at 7, and at equal distances the rope
        // wins. From here on, hitsThing implies that the thing is the target.
        hitsThing &= !hitsRope || thing.Distance < rope.Distance;
        m_hitPoint.SetActive(hitsThing || hitsRope);
        if (hitsThing) m_hitPoint.Position = thing.Point;
        else if (hitsRope) m_hitPoint.Position = rope.NodePoint;
        if (!isPressed) return;
        if (hitsThing) Tie(thing);
        else if (hitsRope) Tie(rope);
    }

    /// <summary>
    /// A collider with a body is tied through the body's owner, so that the rope can pull at it;
    /// otherwise the collider's own object is the target. The place is stored in the target's
    /// space, and so it moves along with it.
    /// </summary>
    void Tie(in RayHit hit)
    {
        var body = hit.Collider.Body;
        var target = body != null ? body.Owner : hit.Collider.Owner;
        var place = target.ToLocal(hit.Point);
        if (m_activeRope == null)
        {
            m_activeRope = body != null
                ? m_ropeController.ConnectRope(m_handTransform, body, default, place)
                : m_ropeController.ConnectRope(m_handTransform, target, default, place);
            return;
        }

        // Pinning the start to the target replaces its pin to the hand.
        if (body != null) RopeController.ConnectRopeStart(m_activeRope, body, place);
        else RopeController.ConnectRopeStart(m_activeRope, target, place);
        m_activeRope = null;
    }

    void Tie(in RopeHitInfo hit)
    {
        if (m_activeRope == null)
        {
            // Ropes are tied at nodes, so the nearest node is used and not the exact point that
            // was hit.
            m_activeRope = m_ropeController.ConnectRope(m_handTransform, hit.Rope!, hit.NodeIndex);
            return;
        }

        RopeController.ConnectRopeStart(m_activeRope, hit.Rope, hit.NodeIndex);
        m_activeRope = null;
    }
}
