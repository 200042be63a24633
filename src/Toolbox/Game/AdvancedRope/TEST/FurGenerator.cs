/*
 * Covers the side of a cylinder round m_capsuleTransform with ropes when the component starts.
 * OnStart steps round and along it, and Grow clones the template at each root and pins the strand
 * there, so that it follows the object.
 */
using System.Numerics;

namespace AdvancedRope.TEST;

/// <summary>Grows short ropes all over a capsule.</summary>
public sealed class FurGenerator : Component
{
    [Authored] SceneObject m_capsuleTransform = null!;
    [Authored] VerletRopeGenerator m_furTemplate = null!;
    [Authored] float m_furLength = 0.5f;
    [Authored] float m_radius = 0.5f;
    [Authored] float m_height = 2;

    /// <summary>Strands round the capsule.</summary>
    [Authored] int m_radialSegments = 8;

    /// <summary>Strands along the capsule's height.</summary>
    [Authored] int m_heightSegments = 8;

    public override void OnStart()
    {
        for (int i = 0; i < m_radialSegments; i++)
        {
            var (sine, cosine) = MathF.SinCos((float)i / m_radialSegments * MathF.Tau);
            for (int j = 0; j < m_heightSegments; j++)
            {
                // The defaults give rows from -1 to 0.75 in steps of 0.25, and 8 * 8 = 64 strands.
                float height = (float)j / m_heightSegments * m_height - 1;
                Grow(new Vector3(cosine * m_radius, height, sine * m_radius), new Vector3(cosine, 0, sine));
            }
        }
    }

    void Grow(Vector3 root, Vector3 outward)
    {
        var place = m_capsuleTransform.ToWorld(root);
        var strand = m_furTemplate.Clone(place, Quaternion.Identity);
        (strand.RopeStartPoint, strand.RopeEndPoint) = (place, place + outward * m_furLength);
        strand.Enable();
        // Pinned in local space, hence root and not place.
        strand.PinNode(0, m_capsuleTransform, root);
    }
}
