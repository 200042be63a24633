using System.Numerics;
using Core.Gameplay;
using Engine.Maths;
using Engine.Physics;

namespace Core.Boosters;

public sealed partial class FairyDustLift
{
    /// <summary>A lifted toy: its path, and its body's settings before the lift.</summary>
    sealed class Entry(Obstacle obstacle, Rigidbody body)
    {
        readonly (bool Gravity, bool Collides, float Linear, float Angular) m_before =
            (body.UsesGravity, body.Collides, body.LinearDamping, body.AngularDamping);

        readonly List<(Collider Collider, PhysicsMaterial? Material)> m_surfaces = [];

        public Obstacle Obstacle { get; } = obstacle;

        public Rigidbody Body { get; } = body;

        public Vector3 TumbleAxis { get; } = Rng.Shared.OnSphere();

        /// <summary>The centre of mass when the lift began.</summary>
        public Vector3 StartCom { get; set; }

        public Vector3 DriftDir { get; set; }

        public float DriftAmount { get; set; }

        /// <summary>Radius of the sphere that it needs to tumble.</summary>
        public float Radius { get; set; }

        /// <summary>From this rise on nothing is in its way; infinite if something always is.</summary>
        public float ClearRise { get; set; }

        /// <summary>Negative until it has risen far enough.</summary>
        public float TumbleStart { get; set; } = -1;

        public void Float(FairyDustLiftSettings settings, PhysicsMaterial? frictionless)
        {
            foreach (var collider in frictionless != null ? Obstacle.Owner.GetAllBelow<Collider>() : [])
            {
                m_surfaces.Add((collider, collider.Material));
                collider.Material = frictionless;
            }

            (Body.UsesGravity, Body.LinearDamping, Body.AngularDamping) = (false, settings.LinearDamping, settings.AngularDamping);
            if (settings.DisableCollisions) Body.Collides = false;
            Body.Velocity = Body.AngularVelocity = Vector3.Zero;
            Body.WakeUp();
        }

        public void Restore(PhysicsMaterial? frictionless)
        {
            foreach (var (collider, material) in m_surfaces)
            {
                if (collider != null && collider.Material == frictionless) collider.Material = material;
            }

            if (Body == null) return;
            (Body.UsesGravity, Body.Collides, Body.LinearDamping, Body.AngularDamping) = m_before;
            Body.WakeUp();
        }
    }
}
