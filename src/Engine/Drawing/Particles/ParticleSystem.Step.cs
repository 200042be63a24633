using System.Numerics;

namespace Engine.Drawing;

public sealed partial class ParticleSystem
{
    /// <summary>The values that all particles share in one step, and which features of the effect are in use.</summary>
    readonly struct Step
    {
        public readonly ParticleEffect Effect;
        public readonly float Seconds;

        /// <summary>In the space of the particles, as all that follows.</summary>
        public readonly Vector3 Gravity;

        public readonly Matrix4x4 ToWorld, ToSpace;

        /// <summary>How large a particle of size 1 is in the world.</summary>
        public readonly float Scale;

        /// <summary>From the emitter's own space to that of the particles.</summary>
        readonly Matrix4x4 m_fromEmitter;

        readonly Quaternion m_emitterAxes, m_worldAxes;

        /// <summary>The emitter's, if particles keep following it.</summary>
        public readonly Vector3 EmitterVelocity;

        public readonly bool HasForces, HasLimits, HasDrift, HasOrbit, HasSpin;

        readonly bool m_hasOffset;

        public Step(ParticleSystem system, ParticleEffect effect, float seconds)
        {
            (Effect, Seconds, Gravity) = (effect, seconds, Physics.Physics.Gravity);
            if (effect.GravitySource == ParticleGravity.Flat) Gravity.Z = 0;
            ToWorld = system.PlaceOfSpace(out Scale);
            ToSpace = system.WorldToSpace(ToWorld);
            var (owner, space, motion) = (system.Owner, system.SpaceObject(effect), effect.Motion);
            m_worldAxes = space != null ? Quaternion.Conjugate(space.Rotation) : Quaternion.Identity;
            m_emitterAxes = m_worldAxes * owner.Rotation;
            m_fromEmitter = space == owner ? Matrix4x4.Identity : owner.LocalToWorld * ToSpace;
            Gravity = Vector3.Transform(Gravity, m_worldAxes);
            if (motion.InheritsAlways && space != owner)
                EmitterVelocity = Vector3.TransformNormal(system.EmitterVelocityNow, ToSpace);
            m_hasOffset = motion.OrbitOffsetX != null || motion.OrbitOffsetY != null || motion.OrbitOffsetZ != null;
            HasForces = motion.ForceX != null || motion.ForceY != null || motion.ForceZ != null || motion.OutsideForces != 0;
            HasLimits = motion.SpeedLimit != null || motion.LimitX != null || motion.LimitY != null || motion.LimitZ != null;
            HasDrift = motion.X != null || motion.Y != null || motion.Z != null
                || motion.Outward != null || motion.Inherited != null;
            HasOrbit = motion.Orbit != null || motion.OrbitX != null || motion.OrbitZ != null;
            var look = effect.Look;
            HasSpin = look.HasSpin || look.BySpeed is { HasSpin: true };
        }

        /// <summary>From the given axes to those of the space.</summary>
        public Vector3 From(ParticleAxes axes, Vector3 way) =>
            axes == ParticleAxes.Space ? way : Vector3.Transform(way, TurnOf(axes));

        public Vector3 To(ParticleAxes axes, Vector3 way) =>
            axes == ParticleAxes.Space ? way : Vector3.Transform(way, Quaternion.Conjugate(TurnOf(axes)));

        /// <summary>What the particle orbits and moves outward from.</summary>
        public Vector3 MiddleOf(in Particle particle)
        {
            if (!m_hasOffset) return m_fromEmitter.Translation;
            var motion = Effect.Motion;
            return Vector3.Transform(
                Values(motion.OrbitOffsetX, motion.OrbitOffsetY, motion.OrbitOffsetZ, VaryOffset, particle), m_fromEmitter);
        }

        Quaternion TurnOf(ParticleAxes axes) => axes == ParticleAxes.Emitter ? m_emitterAxes : m_worldAxes;
    }
}
