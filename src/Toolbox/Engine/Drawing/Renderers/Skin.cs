using System.Numerics;
using Engine.Logging;

namespace Engine.Drawing;

/// <summary>
/// Skinning: deforms a renderer's geometry with bones. Each vertex follows the bones that were nearest to it in the bind pose.
/// </summary>
public abstract class Skin : Component
{
    /// <summary>Keeps the weight of a vertex that lies on a bone finite.</summary>
    const float LeastDistanceSquared = 1e-6f;

    /// <summary>For each bone, from the skin's space into its own.</summary>
    Matrix4x4[] m_bindPoses = [];

    Matrix4x4[] m_poses = [];

    /// <summary>Where the bones lay in the bind pose, in the skin's space.</summary>
    Vector3[] m_bindPlaces = [];

    bool m_hasWarned;

    /// <summary>Their pose at the creation, or at <see cref="Bind"/>, bends nothing.</summary>
    [Authored] public SceneObject[] Bones { get; set; } = [];

    /// <summary>1 for the axes along which the distance to a bone counts.</summary>
    private protected virtual Vector3 Axes => Vector3.One;

    /// <summary>Changes whenever the bones are found in another pose.</summary>
    private protected int PoseVersion { get; private set; }

    public override void OnCreate() => Bind();

    /// <summary>Takes the present pose of the bones as the bind pose.</summary>
    public void Bind()
    {
        m_bindPoses = Array.ConvertAll(Bones, bone => Owner.LocalToWorld * bone.WorldToLocal);
        m_bindPlaces = Array.ConvertAll(Bones, bone => Owner.ToLocal(bone.Position) * Axes);
        m_poses = new Matrix4x4[Bones.Length];
    }

    /// <summary>False if there is nothing to bend with.</summary>
    private protected bool TryReadPoses()
    {
        if (Bones.Length == 0 || Bones.Length != m_poses.Length) return false;
        var toSkin = Owner.WorldToLocal;
        for (int i = 0; i < Bones.Length; i++)
        {
            if (Bones[i] == null)
            {
                if (!m_hasWarned)
                    EngineLog.Warning($"[{GetType().Name}] {Owner.Name}: bone {i} is gone, drawing the undeformed shape.", this);
                m_hasWarned = true;
                return false;
            }

            var pose = m_bindPoses[i] * Bones[i].LocalToWorld * toSkin;
            if (pose != m_poses[i]) PoseVersion++;
            m_poses[i] = pose;
        }

        return true;
    }

    /// <summary>A bone's weight falls with the fourth power of its distance, so that far ones hardly pull.</summary>
    private protected Matrix4x4 PoseAt(Vector3 rest)
    {
        var (sum, total) = (default(Matrix4x4), 0f);
        for (int i = 0; i < m_poses.Length; i++)
        {
            float squared = MathF.Max(Vector3.DistanceSquared(rest, m_bindPlaces[i]), LeastDistanceSquared);
            float weight = 1 / (squared * squared);
            sum += m_poses[i] * weight;
            total += weight;
        }

        return sum * (1 / total);
    }
}
