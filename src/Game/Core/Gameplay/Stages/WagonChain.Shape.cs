using System.Numerics;

namespace Core.Gameplay;

/// <summary>How long a chain is, and how far apart it lets its vehicles stand.</summary>
public sealed partial class WagonChain
{
    /// <param name="Pitch">From joint to joint.</param>
    /// <param name="Length">Of the whole chain.</param>
    /// <param name="FloorOffset">How high above the ground joints lie at least.</param>
    /// <param name="Sag">How deep the chain hangs at rest.</param>
    /// <param name="NeutralSpan">How far apart the hooks are then, seen from above.</param>
    /// <param name="TautSpan">How far apart they are when the chain draws tight.</param>
    public readonly record struct Shape(
        float Pitch, float Length, float FloorOffset, float Sag, float NeutralSpan, float TautSpan)
    {
        /// <summary>How far one vehicle can go before it pulls the other.</summary>
        public float Slack => MathF.Max(0, TautSpan - NeutralSpan);
    }

    public static Shape Measure(WagonHitch front, WagonHitch rear, MultiStageSettings settings)
    {
        var size = Vector3.Abs(front.LinkMesh!.Bounds.Size * front.LinkScale);
        bool isBoat = front.Vehicle == VehicleKind.Boat;
        // The links of a chain reach into each other by their thickness, the pieces of a rope by their share.
        float pitch = MathF.Max(
            isBoat ? size.X * (1 - settings.RopeSegmentOverlap) : size.X - 2 * MathF.Min(size.Y, size.Z), 0.05f);
        float length = pitch * LinkCount(settings), floorOffset = isBoat ? 0 : MathF.Max(size.Y, size.Z) / 2;

        float frontHeight = front.FrontPoint.Y, rearHeight = rear.RearPoint.Y, rise = frontHeight - rearHeight;
        float lowest = MathF.Max(front.GroundY, rear.GroundY) + floorOffset + settings.ChainGroundClearance;
        float half = length / 2;
        float sag = float.IsNegativeInfinity(lowest) ? 0.6f * half : MathF.Min(frontHeight, rearHeight) - lowest;
        sag = Math.Clamp(sag, 0.05f * half, 0.9f * half);

        float restSpan;
        if (settings.ChainRestSpan > 0)
        {
            restSpan = length * settings.ChainRestSpan;
            sag = MathF.Max(MathF.Sqrt(MathF.Max(0, 0.375f * length * (length - restSpan))), sag);
        }
        else
        {
            float catenary = (half * half - sag * sag) / (2 * sag);
            restSpan = 2 * catenary * MathF.Asinh(half / catenary);
        }

        float taut = length * settings.ChainTautness, tautSpan = MathF.Sqrt(MathF.Max(0, taut * taut - rise * rise));
        float slant = MathF.Sqrt(MathF.Max(0, 1 - rise * rise / (length * length)));
        return new Shape(pitch, length, floorOffset, sag, MathF.Min(slant * restSpan, 0.95f * tautSpan), tautSpan);
    }

    static int LinkCount(MultiStageSettings settings) => Math.Max(settings.ChainLinks, 1);
}
