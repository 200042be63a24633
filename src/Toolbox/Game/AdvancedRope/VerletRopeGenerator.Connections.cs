/*
 * Keeps track of what holds the rope's nodes, for the solver to act on. A body at an end is
 * recorded in ConnectedBodyStart or ConnectedBodyEnd, its colliders go into m_ignoreColliders, and
 * the node is pinned to its owner; these three have to change together. A tie to another rope is
 * stored in the two nodes instead. The start can also fly to a body, which the Approach routine
 * does before it makes the normal connection.
 */
using System.Collections;
using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace AdvancedRope;

/// <summary>What the rope is tied to: objects, bodies and other ropes. Points are numbered; -1 is the last one.</summary>
public sealed partial class VerletRopeGenerator
{
    /// <summary>Distance at which a flying end counts as attached.</summary>
    const float Arrived = 0.01f;

    readonly List<Collider> m_ignoreColliders = [];

    /// <summary>The routine that flies the rope's start to a body.</summary>
    Routine? m_approach;

    /// <summary>
    /// Null while the start is still flying, so the body isn't pulled yet.
    /// </summary>
    [Authored] public Rigidbody? ConnectedBodyStart { get; private set; }

    [Authored] public Rigidbody? ConnectedBodyEnd { get; private set; }

    /// <summary>
    /// Does nothing if the node doesn't exist. Pinning an end also moves the rope's start or end
    /// point to the target.
    /// </summary>
    public void PinNode(int index, SceneObject target, Vector3 localOffset = default)
    {
        var node = NodeAt(index);
        if (node == null) return;
        node.PinTo(target, localOffset);
        if (node == m_nodes[0]) RopeStartPoint = target.Position;
        if (node == m_nodes[^1]) RopeEndPoint = target.Position;
    }

    /// <summary>
    /// The node keeps its position and speed; just the pin and the stored end point change.
    /// </summary>
    public void UnpinNode(int index)
    {
        var node = NodeAt(index);
        if (node == null) return;
        node.Unpin();
        if (node == m_nodes[0]) RopeStartPoint = Owner.Position;
        if (node == m_nodes[^1]) RopeEndPoint = Owner.Position + Vector3.UnitZ * DefaultLength;
    }

    public void ConnectStartRigidbody(Rigidbody connectedRb, Vector3 localPos = default)
    {
        // A flight still under way would later replace this connection with its own. The old
        // body's colliders have to be released before the field is overwritten, or they would stay
        // ignored.
        StopApproach();
        StopIgnoring(ConnectedBodyStart);
        ConnectedBodyStart = connectedRb;
        Ignore(connectedRb);
        PinNode(0, connectedRb.Owner, localPos);
    }

    /// <summary>The start flies to the body first, in about that many seconds.</summary>
    public void ConnectStartRigidbody(Rigidbody connectedRb, Vector3 localPos, float time)
    {
        StopApproach();
        StopIgnoring(ConnectedBodyStart);
        ConnectedBodyStart = null;
        if (m_nodes.Count == 0) return;
        // Unpin drops the object that was followed but also clears IsPinned, so the flag is set
        // after it. Pinned without a target, the node is left alone by the solver and moved by
        // Approach.
        m_nodes[0].Unpin();
        m_nodes[0].IsPinned = true;
        m_approach = StartRoutine(Approach(connectedRb, localPos, time));
    }

    public void ConnectEndRigidbody(Rigidbody connectedRb, Vector3 localPos = default)
    {
        StopIgnoring(ConnectedBodyEnd);
        ConnectedBodyEnd = connectedRb;
        Ignore(connectedRb);
        PinNode(-1, connectedRb.Owner, localPos);
    }

    public void DisconnectStartRigidbody()
    {
        // Comes before the null check because no body is recorded during a flight.
        StopApproach();
        if (ConnectedBodyStart == null) return;
        StopIgnoring(ConnectedBodyStart);
        ConnectedBodyStart = null;
        // Reached just when a body was attached, so a pin to a plain object survives this call.
        UnpinNode(0);
    }

    public void DisconnectEndRigidbody()
    {
        if (ConnectedBodyEnd == null) return;
        StopIgnoring(ConnectedBodyEnd);
        ConnectedBodyEnd = null;
        UnpinNode(-1);
    }

    /// <summary>Ties two points together; the ropes then pull at each other.</summary>
    public void ConnectToOtherRope(
        int myNodeIndex, VerletRopeGenerator? targetRope, int targetNodeIndex, Vector3 connectionOffset = default)
    {
        if (targetRope == null) return;
        var (mine, theirs) = (NodeAt(myNodeIndex), targetRope.NodeAt(targetNodeIndex));
        if (mine == null || theirs == null) return;
        // ConnectToNode drops the target's pin, so a body at that end has to be released too, or
        // the rope would go on pulling at it.
        if (theirs == targetRope.m_nodes[0]) targetRope.DisconnectStartRigidbody();
        if (theirs == targetRope.m_nodes[^1]) targetRope.DisconnectEndRigidbody();
        mine.ConnectToNode(theirs, connectionOffset);
        // The sign is turned so that both sides agree: with an offset of (0, 1, 0) mine is kept 1
        // above theirs, and theirs 1 below mine.
        theirs.ConnectToNode(mine, -connectionOffset);
    }

    public void ConnectStartToOtherRope(
        VerletRopeGenerator? targetRope, int targetNodeIndex, Vector3 connectionOffset = default) =>
        ConnectToOtherRope(0, targetRope, targetNodeIndex, connectionOffset);

    public void ConnectEndToOtherRope(VerletRopeGenerator? targetRope, int targetNodeIndex, Vector3 connectionOffset = default) =>
        ConnectToOtherRope(-1, targetRope, targetNodeIndex, connectionOffset);

    public void DisconnectFromOtherRope(int myNodeIndex)
    {
        var node = NodeAt(myNodeIndex);
        // Disconnect also unpins, so without the check a node that has no tie would lose its pin.
        if (node != null && node.ConnectedNode != null) node.Disconnect();
    }

    IEnumerator Approach(Rigidbody body, Vector3 localPos, float time)
    {
        float distance = Vector3.Distance(m_nodes[0].Position, body.Owner.ToWorld(localPos));
        // A distance of 2 in 1 second at a physics step of 0.02 gives 0.04 per step. A time of up
        // to 0.01 covers the distance in one step.
        float step = time > 0.01f ? Time.PhysicsStep * distance / time : distance;
        // The body may be gone after a wait, so it is checked in each round. The distance is
        // measured anew as well, and so the node follows a moving body and the time is
        // approximate.
        while (body != null && distance > Arrived)
        {
            var node = m_nodes[0];
            var way = body.Owner.ToWorld(localPos) - node.Position;
            distance = way.Length();
            node.Place(distance > step ? node.Position + way * (step / distance) : node.Position + way);
            distance -= step;
            yield return Wait.ForPhysicsStep;
        }

        // Cleared first, or ConnectStartRigidbody would stop the routine that is calling it.
        m_approach = null;
        if (body != null) ConnectStartRigidbody(body, localPos);
        else m_nodes[0].Unpin();
    }

    void StopApproach()
    {
        if (m_approach == null) return;
        m_approach.Stop();
        m_approach = null;
    }

    /// <summary>Disables collisions between the rope and a body that it is tied to.</summary>
    void Ignore(Rigidbody? body)
    {
        if (body != null) body.Owner.GetAllBelow(m_ignoreColliders);
    }

    void StopIgnoring(Rigidbody? body)
    {
        if (body == null) return;
        foreach (var collider in body.Owner.GetAllBelow<Collider>()) m_ignoreColliders.Remove(collider);
    }
}
