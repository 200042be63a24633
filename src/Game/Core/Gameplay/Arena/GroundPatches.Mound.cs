using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

public sealed partial class GroundPatches
{
    /// <summary>A painted heap in front of a body that lies in the sand.</summary>
    public sealed class Mound
    {
        /// <summary>Set by the owner to fade the heap in.</summary>
        public float Alpha { get; set; }

        /// <summary>The body is long and steep: the heap fits only what is near the floor.</summary>
        public bool Partial { get; set; }

        /// <summary>The body is transparent, so it has to be sorted among the heaps.</summary>
        public bool BodyTransparent { get; set; }

        public Vector3 FrontEdge => Pivot + FrontOffset;

        public Vector3 ToCamera => -Front;

        /// <summary>Null once the heap is gone.</summary>
        internal Patch? Patch { get; set; }

        internal SceneObject? Follow { get; init; }

        /// <summary>Offset from the followed object to the pivot.</summary>
        internal Vector3 Offset { get; set; }

        internal Vector3 Pivot { get; set; }

        /// <summary>Distance from the body's front to the pivot.</summary>
        internal float RimDepth { get; set; }

        internal Vector3 FrontOffset { get; set; }

        /// <summary>The camera's forward direction, projected onto the ground.</summary>
        internal Vector3 Front { get; set; }

        internal float BaseRadius { get; set; }

        internal Vector2 Scale { get; set; }

        internal double BornAt { get; init; }

        internal double ReleaseAt { get; set; } = double.PositiveInfinity;

        internal float ReleaseFade { get; set; }

        /// <summary>Null once the body is gone.</summary>
        internal List<Renderer>? BodyRenderers { get; set; }

        internal float SortDistance { get; set; }

        internal int Serial { get; init; }

        internal int BodyOrder { get; set; } = int.MinValue;
    }
}
