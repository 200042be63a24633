using System.Numerics;

namespace Engine.Drawing;

public sealed partial class ParticleSystem
{
    /// <summary>What is the same for all particles of one step, and which rules concern them at all.</summary>
    readonly struct Step
    {
        public readonly ParticleEffect Effect;
        public readonly float Seconds;

        /// <summary>In the space of the particles, as all that follows.</summary>
        public readonly Vector3 Gravity, Middle;

        public readonly Matrix4x4 ToWorld, ToSpace;

        /// <summary>How large a particle of size 1 is in the world.</summary>
        public readonly float Scale;

        /// <summary>From the emitter's axes to those of the space.</summary>
        public readonly Quaternion Turn;

        public readonly bool TurnsDrift, HasForces, HasLimits, HasDrift, HasOrbit, HasSpin;

        public Step(ParticleSystem system, ParticleEffect effect, float seconds)
        {
            (Effect, Seconds, Gravity) = (effect, seconds, Physics.Physics.Gravity);
            ToWorld = system.PlaceOfSpace(out Scale);
            ToSpace = system.WorldToSpace(ToWorld);
            var (owner, space, motion) = (system.Owner, system.SpaceObject(effect), effect.Motion);
            var toAxes = space != null ? Quaternion.Conjugate(space.Rotation) : Quaternion.Identity;
            Gravity = Vector3.Transform(Gravity, toAxes);
            Turn = toAxes * owner.Rotation;
            Middle = space == owner
                ? motion.OrbitOffset
                : Vector3.Transform(Vector3.Transform(motion.OrbitOffset, owner.LocalToWorld), ToSpace);
            TurnsDrift = motion.TurnsWithEmitter && space != owner;
            HasForces = motion.ForceX != null || motion.ForceY != null || motion.ForceZ != null || motion.OutsideForces != 0;
            HasLimits = motion.SpeedLimit != null || motion.LimitX != null || motion.LimitY != null || motion.LimitZ != null;
            HasDrift = motion.X != null || motion.Y != null || motion.Z != null
                || motion.Outward != null || motion.InheritsAlways;
            HasOrbit = motion.Orbit != null || motion.OrbitX != null || motion.OrbitZ != null;
            var look = effect.Look;
            HasSpin = look.HasSpin || look.BySpeed is { HasSpin: true };
        }
    }
}
