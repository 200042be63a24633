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

        public readonly Matrix4x4 ToWorld = Matrix4x4.Identity, ToSpace = Matrix4x4.Identity;

        /// <summary>From the emitter's axes to those of the space.</summary>
        public readonly Quaternion Turn = Quaternion.Identity;

        public readonly bool TurnsDrift, HasForces, HasLimits, HasDrift, HasOrbit, HasSpin;

        public Step(ParticleSystem system, ParticleEffect effect, float seconds)
        {
            (Effect, Seconds, Gravity) = (effect, seconds, Physics.Physics.Gravity);
            var owner = system.Owner;
            var space = system.SpaceObject(effect);
            if (space != null)
            {
                var inverse = Quaternion.Conjugate(space.Rotation);
                Gravity = Vector3.Transform(Gravity, inverse);
                (ToWorld, ToSpace, Turn) = (space.LocalToWorld, space.WorldToLocal, inverse * owner.Rotation);
            }
            else
            {
                Turn = owner.Rotation;
            }

            var motion = effect.Motion;
            if (space != owner) Middle = Vector3.Transform(Vector3.Transform(motion.OrbitOffset, owner.LocalToWorld), ToSpace);
            else Middle = motion.OrbitOffset;
            TurnsDrift = motion.TurnsWithEmitter && space != owner;
            HasForces = motion.ForceX != null || motion.ForceY != null || motion.ForceZ != null || motion.OutsideForces != 0;
            HasLimits = motion.SpeedLimit != null || motion.LimitX != null || motion.LimitY != null || motion.LimitZ != null;
            HasDrift = motion.X != null || motion.Y != null || motion.Z != null || motion.Outward != null || motion.InheritsAlways;
            HasOrbit = motion.Orbit != null || motion.OrbitX != null || motion.OrbitZ != null;
            var look = effect.Look;
            HasSpin = look.HasSpin || look.BySpeed is { HasSpin: true };
        }
    }
}
