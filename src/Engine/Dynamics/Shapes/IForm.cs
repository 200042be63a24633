using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>The geometry of a convex shape in its own local space.</summary>
interface IForm
{
    /// <summary>Half the size of the box around the form.</summary>
    JVector HalfExtents { get; }

    /// <summary>
    /// The farthest point in a direction, with all faces pushed out by the skin and the edges between them cut off, so that
    /// toys standing corner to corner don't push each other. Flat faces stay flat, which keeps stacks from creeping.
    /// </summary>
    void Support(in JVector direction, float skin, out JVector result);

    /// <summary>For a density of 1: the volume, the centre of mass, and the inertia about it.</summary>
    void Measure(out float volume, out JVector center, out JSymmetricMatrix inertia);
}
