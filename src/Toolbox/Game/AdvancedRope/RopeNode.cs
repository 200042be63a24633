using System.Numerics;

namespace AdvancedRope;

/// <summary>A point of a rope. Its velocity is implicit: the difference of its last two positions.</summary>
public sealed class RopeNode(Vector3 position)
{
    public Vector3 Position = position;
    public Vector3 PrevPosition = position;

    /// <summary>The rope itself doesn't move the point.</summary>
    public bool IsPinned;

    /// <summary>The point of another rope that this one is tied to.</summary>
    public RopeNode? ConnectedNode { get; private set; }

    /// <summary>How far from that point this one is kept.</summary>
    public Vector3 ConnectionOffset { get; private set; }

    /// <summary>What the point follows; without it a pinned point stays where it is.</summary>
    public SceneObject? PinnedTransform { get; private set; }

    /// <summary>In that object's own space.</summary>
    public Vector3 PinLocalPos { get; private set; }

    public void PinTo(SceneObject target, Vector3 offset) => (IsPinned, PinnedTransform, PinLocalPos) = (true, target, offset);

    public void Unpin() => (IsPinned, PinnedTransform) = (false, null);

    public void ConnectToNode(RopeNode targetNode, Vector3 offset)
    {
        (ConnectedNode, ConnectionOffset) = (targetNode, offset);
        Unpin();
    }

    /// <summary>Ends the tie on both sides.</summary>
    public void Disconnect()
    {
        var partner = ConnectedNode;
        ForgetAll();
        partner?.ForgetAll();
    }

    /// <summary>Puts the point somewhere without giving it speed.</summary>
    public void Place(Vector3 position) => Position = PrevPosition = position;

    void ForgetAll()
    {
        (ConnectedNode, ConnectionOffset) = (null, Vector3.Zero);
        Unpin();
    }
}
