using System.Numerics;

namespace Core.Gameplay;

public sealed partial class SandTerrain
{
    public enum Profile { Mound, Crater, Rut }

    /// <summary>Something that shapes the sand. The caller may keep it, to release it later.</summary>
    public sealed class Stamp
    {
        /// <summary>Where a rut's walls end, as a share of its half width.</summary>
        internal const float RutWall = 0.7f;

        public Profile Profile { get; internal init; }

        /// <summary>The stamp has faded, or its terrain is gone.</summary>
        public bool Dead { get; internal set; }

        /// <summary>The stamp is at full strength and at rest, and costs nothing any more.</summary>
        public bool Baked { get; internal set; }

        /// <summary>In world x and z, like the properties below. A rut begins here.</summary>
        internal Vector2 Center { get; set; }

        internal Vector2 Right { get; init; }

        internal Vector2 Forward { get; init; }

        /// <summary>Along the two axes; the first is a rut's whole length.</summary>
        internal Vector2 Radii { get; init; }

        /// <summary>The share of a rut's half width that has a flat bottom.</summary>
        internal float Flat { get; set; }

        /// <summary>The height of the rim, as a share of the depth.</summary>
        internal float Lip { get; init; }

        internal float Amplitude { get; init; }

        internal SceneObject? Follow { get; set; }

        internal Vector2 Offset { get; set; }

        internal double BornAt { get; init; }

        internal float FadeIn { get; init; }

        internal double ReleaseAt { get; set; } = double.PositiveInfinity;

        internal float FadeOut { get; set; }

        /// <summary>The stamp ends with the level.</summary>
        internal bool Transient { get; set; } = true;

        /// <summary>How it was last applied to the height field: position, strength (-1 if never) and cells.</summary>
        internal (Vector2 Center, float Strength, CellRect Cells) Applied { get; set; } = (default, -1, default);

        internal float StrengthAt(double now) =>
            ArenaSpace.Eased(now - BornAt, FadeIn) * (now >= ReleaseAt ? 1 - ArenaSpace.Eased(now - ReleaseAt, FadeOut) : 1);

        /// <summary>From -1 at the bottom of a pit to 1 on top of a mound.</summary>
        internal float ShapeAt(Vector2 fromCenter)
        {
            var at = new Vector2(Vector2.Dot(fromCenter, Right), Vector2.Dot(fromCenter, Forward)) / Radii;
            if (Profile == Profile.Rut)
            {
                float side = MathF.Abs(at.Y);
                if (at.X is < 0 or >= 1 || side >= 1) return 0;
                return Lip * Bump((side - 0.85f) / 0.15f) - Bump(MathF.Max((side - Flat) / (RutWall - Flat), 0));
            }

            float radius = at.Length();
            return Profile == Profile.Mound ? Bump(radius) : Lip * Bump((radius - 0.78f) / 0.22f) - Bump(radius);
        }

        /// <summary>The rectangle in which the shape isn't 0.</summary>
        internal (Vector2 Min, Vector2 Max) Reach()
        {
            float determinant = Right.X * Forward.Y - Right.Y * Forward.X;
            if (MathF.Abs(determinant) < 0.001f)
            {
                var square = new Vector2(MathF.Max(Radii.X, Radii.Y) * (Profile == Profile.Rut ? 2 : 1));
                return (Center - square, Center + square);
            }

            var along = new Vector2(Forward.Y, -Forward.X) * Radii.X / determinant;
            var across = Vector2.Abs(new Vector2(Right.Y, Right.X) * Radii.Y / determinant);
            if (Profile == Profile.Rut)
                return (Center + Vector2.Min(along, default) - across, Center + Vector2.Max(along, default) + across);
            var half = Vector2.SquareRoot(along * along + across * across);
            return (Center - half, Center + half);
        }

        static float Bump(float t) => t * t < 1 ? (1 - t * t) * (1 - t * t) : 0;
    }
}
