/*
 * Builds ropes by cloning RopeTemplate and leaves the tying and untying of their ends to
 * VerletRopeGenerator. The ConnectRope overloads get a rope from CreateRope, then fix node 0 and
 * the last node, which index -1 stands for. The static methods work on a rope that exists already
 * and need no template. An end can be held by an object, a body or a point of another rope, and
 * the DisconnectRope methods release these three kinds together.
 */
using System.Numerics;
using Engine.Dynamics;

namespace AdvancedRope;

/// <summary>Creates ropes from a template, and connects and disconnects them.</summary>
public sealed class RopeController : Component
{
    [Authored] public VerletRopeGenerator RopeTemplate { get; set; } = null!;

    /// <summary>
    /// Calls IncreaseLength once if the count is below the limit: with a limit of 23, a rope of 22
    /// nodes grows and one of 23 is left alone.
    /// </summary>
    public static void IncreaseRopeLength(VerletRopeGenerator rope, int maxRopeNodeCount)
    {
        if (rope.Nodes.Count < maxRopeNodeCount) rope.IncreaseLength();
    }

    public static void DecreaseRopeLength(VerletRopeGenerator rope, int minRopeNodeCount)
    {
        if (rope.Nodes.Count > minRopeNodeCount) rope.DecreaseLength();
    }

    /// <summary>From an object to a point of another rope.</summary>
    public VerletRopeGenerator ConnectRope(
        SceneObject startTransform, VerletRopeGenerator endRope, int targetNodeIndex,
        Vector3 startLocalPos = default, Vector3 connectionOffset = default)
    {
        // Resolved here because the node list takes no negative index: -1 on a rope of 20 nodes
        // gives 19. An index that is still outside the list throws on the next line, before a rope
        // is created.
        int index = targetNodeIndex < 0 ? targetNodeIndex + endRope.Nodes.Count : targetNodeIndex;
        var rope = CreateRope(startTransform.ToWorld(startLocalPos), endRope.Nodes[index].Position);
        rope.PinNode(0, startTransform, startLocalPos);
        // Ties the two points to each other and drops their pins. If the target is an end of
        // endRope that a body holds, that body is let go.
        rope.ConnectEndToOtherRope(endRope, index, connectionOffset);
        return rope;
    }

    /// <summary>From one object to another.</summary>
    public VerletRopeGenerator ConnectRope(
        SceneObject startTransform, SceneObject endTransform, Vector3 startLocalPos = default, Vector3 endLocalPos = default)
    {
        var rope = CreateRope(startTransform.ToWorld(startLocalPos), endTransform.ToWorld(endLocalPos));
        rope.PinNode(0, startTransform, startLocalPos);
        rope.PinNode(-1, endTransform, endLocalPos);
        return rope;
    }

    /// <summary>From an object to a body, which the rope pulls at.</summary>
    public VerletRopeGenerator ConnectRope(
        SceneObject startTransform, Rigidbody endRigidbody, Vector3 startLocalPos = default, Vector3 endLocalPos = default)
    {
        var rope = CreateRope(startTransform.ToWorld(startLocalPos), endRigidbody.Owner.ToWorld(endLocalPos));
        rope.PinNode(0, startTransform, startLocalPos);
        // Also pins the last node to the body's owner and stops the rope from colliding with that
        // body. The object at the start is followed but gets no force.
        rope.ConnectEndRigidbody(endRigidbody, endLocalPos);
        return rope;
    }

    /// <summary>Between two bodies.</summary>
    public VerletRopeGenerator ConnectRope(
        Rigidbody startRigidbody, Rigidbody endRigidbody, Vector3 startLocalPos = default, Vector3 endLocalPos = default)
    {
        var rope = CreateRope(startRigidbody.Owner.ToWorld(startLocalPos), endRigidbody.Owner.ToWorld(endLocalPos));
        rope.ConnectStartRigidbody(startRigidbody, startLocalPos);
        rope.ConnectEndRigidbody(endRigidbody, endLocalPos);
        return rope;
    }

    public static void ConnectRopeStart(
        VerletRopeGenerator? rope, VerletRopeGenerator? targetRope, int targetNodeIndex, Vector3 connectionOffset = default)
    {
        if (rope == null || targetRope == null) return;
        // The tie made next would drop the pin too, but it would leave RopeStartPoint at the old
        // object.
        rope.UnpinNode(0);
        rope.ConnectStartToOtherRope(targetRope, targetNodeIndex, connectionOffset);
    }

    public static void ConnectRopeStart(VerletRopeGenerator? rope, SceneObject startTransform, Vector3 localPos = default)
    {
        if (rope != null) rope.PinNode(0, startTransform, localPos);
    }

    /// <param name="timeToReach">Seconds that the start flies to the body; 0 is at once.</param>
    public static void ConnectRopeStart(
        VerletRopeGenerator? rope, Rigidbody startRigidbody, Vector3 localPos = default, float timeToReach = 0)
    {
        // Even a time of 0 goes through the flying routine, so ConnectedBodyStart is set when that
        // routine ends.
        if (rope != null) rope.ConnectStartRigidbody(startRigidbody, localPos, timeToReach);
    }

    public static void ConnectRopeEnd(
        VerletRopeGenerator? rope, VerletRopeGenerator? targetRope, int targetNodeIndex, Vector3 connectionOffset = default)
    {
        if (rope == null || targetRope == null) return;
        rope.UnpinNode(-1);
        rope.ConnectEndToOtherRope(targetRope, targetNodeIndex, connectionOffset);
    }

    public static void ConnectRopeEnd(VerletRopeGenerator? rope, SceneObject endTransform, Vector3 localPos = default)
    {
        if (rope != null) rope.PinNode(-1, endTransform, localPos);
    }

    public static void ConnectRopeEnd(VerletRopeGenerator? rope, Rigidbody endRigidbody, Vector3 localPos = default)
    {
        if (rope != null) rope.ConnectEndRigidbody(endRigidbody, localPos);
    }

    /// <summary>Returns the rope, or null if it was destroyed.</summary>
    public static VerletRopeGenerator? DisconnectRope(VerletRopeGenerator rope, RopeDisconnectType disconnectType)
    {
        // Checked first, so that an undefined value leaves the rope untouched.
        if (!Enum.IsDefined(disconnectType)) throw new ArgumentOutOfRangeException(nameof(disconnectType), disconnectType, null);
        // Each condition excludes just the opposite end, so Both and Destroy pass through the two
        // calls. A rope is untied before it is destroyed, or another rope's point would stay tied
        // to one of its nodes.
        if (disconnectType != RopeDisconnectType.End) DisconnectRopeStart(rope);
        if (disconnectType != RopeDisconnectType.Start) DisconnectRopeEnd(rope);
        if (disconnectType != RopeDisconnectType.Destroy) return rope;
        rope.Owner.Destroy();
        return null;
    }

    /// <summary>
    /// DisconnectStartRigidbody also stops a start that is still flying to a body. No body is
    /// recorded during the flight, so that call leaves the point pinned in the air, and UnpinNode
    /// frees it, as it does a pin to a plain object.
    /// </summary>
    public static void DisconnectRopeStart(VerletRopeGenerator rope)
    {
        rope.DisconnectStartRigidbody();
        rope.UnpinNode(0);
        rope.DisconnectFromOtherRope(0);
    }

    /// <summary>
    /// There is no flight to stop at this end. UnpinNode also moves RopeEndPoint to DefaultLength
    /// along Z from the rope's owner.
    /// </summary>
    public static void DisconnectRopeEnd(VerletRopeGenerator rope)
    {
        rope.DisconnectEndRigidbody();
        rope.UnpinNode(-1);
        rope.DisconnectFromOtherRope(-1);
    }

    /// <summary>
    /// Takes world positions. They are set before Enable, so that the rope is switched on with its
    /// ends known. The nodes have to exist on return, because PinNode silently skips a node that it
    /// can't find.
    /// </summary>
    VerletRopeGenerator CreateRope(Vector3 start, Vector3 end)
    {
        var rope = RopeTemplate.Clone();
        (rope.RopeStartPoint, rope.RopeEndPoint) = (start, end);
        rope.Enable();
        return rope;
    }
}
