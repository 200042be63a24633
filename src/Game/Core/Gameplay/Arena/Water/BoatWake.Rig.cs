/*
 * Drives the particle systems below one root object relative to the values they were authored
 * with. A Rig gathers them once, when it is built, and sorts them by whether they sit at or below
 * its Bow or Stern child. Each Emitter reads its size, box scale and emission rate at that moment,
 * so it has to be created before anything alters them. Run scales from those stored values, so
 * repeated calls don't compound.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

public sealed partial class BoatWake
{
    enum Piece { Other, Bow, Stern }

    /// <summary>The particle systems for one direction of travel.</summary>
    sealed class Rig
    {
        public Rig(SceneObject root)
        {
            (Bow, Stern) = (root.Find("Bow"), root.Find("Stern"));
            if (Bow == null || Stern == null)
                Log.Warning($"[BoatWake] {root.Name} has no Bow / Stern child — those systems stay where they are.", root);
            Emitters = [.. root.GetAllBelow<ParticleSystem>(includeInactive: true).Select(system => new Emitter(
                system, IsPartOf(system, Bow) ? Piece.Bow : IsPartOf(system, Stern) ? Piece.Stern : Piece.Other))];
        }

        public SceneObject? Bow { get; }

        public SceneObject? Stern { get; }

        public Emitter[] Emitters { get; }

        /// <summary>From 0 to 1.</summary>
        public float Intensity { get; set; }

        public void Halt()
        {
            Intensity = 0;
            // Clearing makes Stop act even on emitters that aren't marked as playing, so particles
            // left from an earlier stop vanish too.
            foreach (var emitter in Emitters) emitter.Stop(clear: true);
        }

        static bool IsPartOf(Component system, SceneObject? piece) =>
            piece != null && (system.Owner == piece || system.Owner.IsBelow(piece));
    }

    /// <summary>One particle system, with the values that it was authored with.</summary>
    sealed class Emitter(ParticleSystem system, Piece piece)
    {
        readonly MinMaxCurve m_startSize = system.OwnEffect().Size;
        readonly Vector3 m_boxScale = system.OwnEffect().Shape.Scale;
        readonly float m_rate = system.OwnEffect().Emission.RateFactor;
        float m_size = 1;
        bool m_playing;

        public Piece Piece { get; } = piece;

        public void Run(Vector3 velocity, float intensity, float size, float width)
        {
            if (system == null) return;
            var effect = system.OwnEffect();
            system.EmitterVelocity = velocity;
            effect.Emission.RateFactor = m_rate * intensity;
            // The effect's size is written only when the factor changes, and from the authored
            // size: 2 and then 3 gives three times that size, not six.
            if (size != m_size) effect.Size = m_startSize.Scale(m_size = size);
            if (effect.Shape.Kind == ParticleShapeKind.Box) effect.Shape.Scale = m_boxScale with { X = m_boxScale.X * width };
            if (!m_playing) system.Play(withChildren: false);
            m_playing = true;
        }

        public void Stop(bool clear)
        {
            if (system != null && (m_playing || clear)) system.Stop(withChildren: false, clear);
            m_playing = false;
        }
    }
}
