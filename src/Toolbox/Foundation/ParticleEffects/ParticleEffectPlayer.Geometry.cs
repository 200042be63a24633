using System.Numerics;
using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>The particles as parts of a mesh, for a renderer that batches several effects.</summary>
public sealed partial class ParticleEffectPlayer
{
    /// <summary>Writes the four corners of each particle as it was last shown.</summary>
    /// <param name="worldToMesh">Into the mesh's space; the identity for a <see cref="ParticleEffectBatchRenderer"/>.</param>
    /// <returns>The number of corners.</returns>
    public int BuildGeometry(Span<VertexData> vertices, in Matrix4x4 worldToMesh)
    {
        CompleteJobs();
        for (int i = 0; i < ParticleCount; i++)
            ParticleEffectUtility.WriteCorners(m_job!.Quads[i], worldToMesh, vertices.Slice(4 * i, 4));
        return 4 * ParticleCount;
    }

    /// <inheritdoc cref="BuildGeometry(Span{VertexData}, in Matrix4x4)"/>
    public int BuildGeometry(Span<VertexDataRich> vertices, in Matrix4x4 worldToMesh)
    {
        CompleteJobs();
        Span<VertexData> corners = stackalloc VertexData[4];
        for (int i = 0; i < ParticleCount; i++)
        {
            ref readonly var particle = ref m_job!.Particles[i];
            ParticleEffectUtility.WriteCorners(m_job.Quads[i], worldToMesh, corners);
            var extras = ExtrasOf(particle, m_effectTemplate!.BlittableData);
            var place = new Vector4(particle.Position, particle.Rotation * Angles.ToRadians, particle.Scale);
            var motion = new Vector4(particle.Velocity, particle.Age, particle.RemainingLifetime);
            for (int k = 0; k < 4; k++)
            {
                vertices[4 * i + k] = new VertexDataRich(
                    corners[k].Position, corners[k].Color, corners[k].UV, extras.Custom1, extras.Custom2, place, motion);
            }
        }

        return 4 * ParticleCount;
    }
}
