using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Scatters copies of a model over a rectangle, with random rotation and size that are the same in every run.</summary>
public sealed class Scatter : Component
{
    [Authored] Mesh m_mesh = null!;
    [Authored] Material m_material = null!;
    [Authored] int m_count = 10;

    /// <summary>The rectangle's corners along x and z.</summary>
    [Authored] Vector2 m_from, m_to;

    /// <summary>Every second copy stands on the other side of x = 0.</summary>
    [Authored] bool m_bothSides;

    [Authored] Vector2 m_sizes = new(0.8f, 1.2f);

    /// <summary>The most degrees that a copy is turned either way.</summary>
    [Authored] float m_turn = 180;

    [Authored] ShadowMode m_shadows = ShadowMode.Off;
    [Authored] int m_seed;

    public override void OnCreate()
    {
        var random = new Rng((ulong)m_seed + 1);
        for (int i = 0; i < m_count; i++)
        {
            // Each copy has a strip of its own along x, so that they neither crowd nor leave gaps.
            var place = m_from + (m_to - m_from) * new Vector2((i + random.Value) / m_count, random.Value);
            var copy = new SceneObject(m_mesh.Name, Owner)
            {
                LocalPosition = new Vector3(m_bothSides && i % 2 == 1 ? -place.X : place.X, 0, place.Y),
                LocalRotation = Angles.FromEuler(0, random.Range(-m_turn, m_turn), 0),
                LocalScale = new Vector3(random.Range(m_sizes.X, m_sizes.Y)),
            };
            var renderer = copy.Add<MeshRenderer>();
            (renderer.Mesh, renderer.Material, renderer.Shadows) = (m_mesh, m_material, m_shadows);
        }
    }
}
