/*
 * Turns the boat's change of position between frames into spray. In each late update FollowRide
 * smooths the velocity and decides whether a ride is on and which way it goes, then Drive runs
 * once per rig: it raises the rig that matches m_rideDir, fades the other, and places and feeds
 * its emitters. FollowRide must come first, because Drive reads the velocity and direction that it
 * leaves behind. Enabling forgets earlier movement, and disabling wipes the spray.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Throws up spray at the bow and the stern of a boat, the more the faster it goes along x.</summary>
[ExecutionOrder(ArenaSpace.WakeOrder)]
public sealed class BoatWake : Component
{
    /// <summary>A boat that moves this far in one frame was teleported.</summary>
    const float TeleportDistance = 2.5f;

    /// <summary>The rigs for going right and left, each with the children "Bow" and "Stern".</summary>
    [Authored] SceneObject? m_right, m_left;

    /// <summary>
    /// Speeds between these two map linearly to a strength from 0 to 1: with the defaults, 3.7
    /// gives 3.3 / 6.6 = 0.5. At or below the lower one a ride ends.
    /// </summary>
    [Authored] float m_minSpeed = 0.4f, m_fullSpeed = 7;

    /// <summary>The size of the weakest spray.</summary>
    [Authored] float m_minSizeScale = 0.55f;

    /// <summary>Seconds from no spray to full spray, and back.</summary>
    [Authored] float m_riseTime = 0.08f, m_fallTime = 0.25f;

    /// <summary>
    /// Time constant in seconds: after this long the smoothed velocity has covered about 63% of a
    /// change.
    /// </summary>
    [Authored] float m_velocitySmoothing = 0.05f;

    Table? m_table;
    Rig? m_rigRight, m_rigLeft;
    /// <summary>
    /// Null until the first update after enabling, which therefore measures no movement and can't
    /// arm a ride.
    /// </summary>
    Vector3? m_lastPosition;
    Vector3 m_velocity;

    /// <summary>The boat was seen standing still, so that a new ride may begin.</summary>
    bool m_armed;

    /// <summary>1 to the right, -1 to the left, 0 at rest.</summary>
    int m_rideDir;

    public override void OnCreate()
    {
        m_table = Get<Table>();
        m_rigRight = m_right != null ? new Rig(m_right) : null;
        m_rigLeft = m_left != null ? new Rig(m_left) : null;
    }

    public override void OnEnable() => (m_lastPosition, m_rideDir, m_armed, m_velocity) = (null, 0, false, Vector3.Zero);

    public override void OnLateUpdate()
    {
        // FollowRide divides by this time, so a frame without any leaves position, ride and spray
        // as they were.
        if (Time.Delta <= 0) return;
        float speed = FollowRide(), range = m_fullSpeed - m_minSpeed;
        var water = WaterSurface.Instance;
        float target = water != null && range != 0 ? Math.Clamp((speed - m_minSpeed) / range, 0, 1) : 0;
        var middle = water != null ? Owner.Position with { Y = water.FoamHeight } : Owner.Position;
        var reach = Owner.Right with { Y = 0 } * (m_table != null ? m_table.Size.X / 2 : 3);
        // Made to point towards positive x whichever way the model faces, because the rigs stand
        // for directions of travel and not for ends of the hull.
        if (reach.X < 0) reach = -reach;
        Drive(m_rigRight, target, middle, reach, 1);
        Drive(m_rigLeft, target, middle, -reach, -1);
    }

    public override void OnDisable()
    {
        m_rigRight?.Halt();
        m_rigLeft?.Halt();
    }

    /// <summary>Returns the smoothed speed along x.</summary>
    float FollowRide()
    {
        var move = Owner.Position - (m_lastPosition ?? Owner.Position);
        bool stoodStill = m_lastPosition != null && move.LengthSquared() < 1e-12f;
        m_lastPosition = Owner.Position;
        var velocity = move.Length() < TeleportDistance ? move / Time.Delta : Vector3.Zero;
        // The exponential makes the smoothing independent of frame rate: at 60 frames a second and
        // 0.05 s, each frame closes about 28% of the gap.
        m_velocity = Vector3.Lerp(m_velocity, velocity, Math.Clamp(1 - MathF.Exp(-Time.Delta / m_velocitySmoothing), 0, 1));

        var (speed, sign) = (MathF.Abs(m_velocity.X), m_velocity.X >= 0 ? 1 : -1);
        // Slowing down or turning round ends the ride. Since its start used up m_armed, speeding
        // up again brings no spray until the boat has stood still for a frame.
        if (speed <= m_minSpeed || sign != m_rideDir) m_rideDir = 0;
        if (m_rideDir != 0) return speed;
        if (stoodStill) m_armed = true;
        else if (m_armed && speed > m_minSpeed) (m_rideDir, m_armed) = (sign, false);
        return speed;
    }

    void Drive(Rig? rig, float target, Vector3 middle, Vector3 toBow, int direction)
    {
        if (rig == null) return;
        // The rig for the other direction still has to run through here, so that it fades out
        // instead of freezing.
        if (m_rideDir != direction) target = 0;
        float seconds = target > rig.Intensity ? m_riseTime : m_fallTime;
        rig.Intensity = Mathx.MoveTowards(rig.Intensity, target, Time.Delta / seconds);
        if (rig.Intensity <= 0)
        {
            foreach (var emitter in rig.Emitters) emitter.Stop(clear: false);
            return;
        }

        var boat = MultiStageSettings.Boat;
        if (boat.WakeBowEnabled) Place(rig.Bow, boat.WakeBowEnd, boat.WakeBowFacing, boat.WakeBowOffset);
        if (boat.WakeSternEnabled) Place(rig.Stern, boat.WakeSternEnd, boat.WakeSternFacing, boat.WakeSternOffset);
        // A quarter of the table's Size.Y, so a table 4 across keeps the authored box and one 6
        // across widens it 1.5 times.
        float size = float.Lerp(m_minSizeScale, 1, rig.Intensity), width = m_table != null ? m_table.Size.Y / 4 : 1;
        foreach (var emitter in rig.Emitters)
        {
            bool isOn = emitter.Piece switch { Piece.Bow => boat.WakeBowEnabled, Piece.Stern => boat.WakeSternEnabled, _ => true };
            if (isOn) emitter.Run(m_velocity, rig.Intensity, size, width);
            else emitter.Stop(clear: false);
        }

        void Place(SceneObject? piece, WakeEnd end, WakeFacing facing, float offset)
        {
            if (piece == null) return;
            var ahead = direction * Vector3.UnitX;
            // The trailing end mirrors the leading one: going right with a reach of 3 and an
            // offset of 0.5, they lie at +3.5 and -3.5 from the middle.
            var position = middle + (end == WakeEnd.Trailing ? -1 : 1) * (toBow + ahead * offset);
            piece.SetPlace(position, Angles.LookRotation(facing == WakeFacing.AgainstTravel ? -ahead : ahead, Vector3.UnitY));
        }
    }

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
            foreach (var emitter in Emitters) emitter.Stop(clear: true);
        }

        static bool IsPartOf(Component system, SceneObject? piece) =>
            piece != null && (system.Owner == piece || system.Owner.IsBelow(piece));
    }

    /// <summary>One particle system, with the values that it was authored with.</summary>
    sealed class Emitter(ParticleSystem system, Piece piece)
    {
        /// <summary>
        /// The authored values are read once, and Run multiplies these, so that the factors don't
        /// pile up from frame to frame.
        /// </summary>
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
            if (size != m_size) effect.Size = m_startSize.Scale(m_size = size);
            if (effect.Shape.Kind == ParticleShapeKind.Box) effect.Shape.Scale = m_boxScale with { X = m_boxScale.X * width };
            if (!m_playing) system.Play(withChildren: false);
            m_playing = true;
        }

        public void Stop(bool clear)
        {
            // With clear set it acts even on a system that has already stopped, since particles
            // from a fade may still be in the air.
            if (system != null && (m_playing || clear)) system.Stop(withChildren: false, clear);
            m_playing = false;
        }
    }
}
