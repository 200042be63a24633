/*
 * Picks a random place and direction for each new particle, in the emitter's own space; the player
 * turns both into world space. Pick hands over to one method per shape, and each reads only the
 * settings of its shape. Directions have length 1, or 0 where none can be told, and such particles
 * get no speed of their own.
 */
using System.Numerics;
using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>The emitter's shape: where particles spawn and their initial direction.</summary>
public sealed class ShapeSettings
{
    [Authored] public ParticleEffectShape Shape { get; set; } = ParticleEffectShape.Circle;

    [Authored] public float CircleRadius { get; set; } = 1;

    /// <summary>0 for the rim alone, 1 for the whole disc.</summary>
    [Authored] public float CircleRadiusThickness { get; set; } = 1;

    /// <summary>In degrees from the x axis.</summary>
    [Authored] public float CircleArc { get; set; } = 360;

    [Authored] public float LineLength { get; set; } = 5;

    [Authored] public Vector2 LineDirection { get; set; } = Vector2.UnitX;

    [Authored] public float LineThickness { get; set; }

    /// <summary>To either side of the line, not along it.</summary>
    [Authored] public bool LineVelocityPerpendicular { get; set; } = true;

    [Authored] public Vector2 BoxSize { get; set; } = Vector2.One;

    [Authored] public BoxEmissionMode BoxEmissionMode { get; set; }

    /// <summary>Away from the middle, not anywhere.</summary>
    [Authored] public bool BoxVelocityOutward { get; set; } = true;

    /// <summary>A place and a direction.</summary>
    internal (Vector2 Position, Vector2 Direction) Pick(Rng random) => Shape switch
    {
        ParticleEffectShape.Line => PickOnLine(random),
        ParticleEffectShape.Box => PickInBox(random),
        _ => PickInCircle(random),
    };

    (Vector2 Position, Vector2 Direction) PickInCircle(Rng random)
    {
        var (sin, cos) = MathF.SinCos(random.Range(0, CircleArc) * Angles.ToRadians);
        // At thickness 1 this is the root of the random number, which spreads particles evenly
        // over the area instead of crowding the middle. At 0 it is 1, the rim. At 0.5, a random
        // 0.25 gives 0.75.
        float share = 1 - CircleRadiusThickness * (1 - MathF.Sqrt(random.Value));
        return (new Vector2(cos, sin) * CircleRadius * share, new Vector2(cos, sin));
    }

    (Vector2 Position, Vector2 Direction) PickOnLine(Rng random)
    {
        // A zero LineDirection stays zero, which puts all particles at the emitter without a
        // direction.
        var along = Normalize(LineDirection);
        var across = new Vector2(-along.Y, along.X);
        var position = along * (random.Range(-0.5f, 0.5f) * LineLength) + across * (random.Range(-0.5f, 0.5f) * LineThickness);
        return (position, !LineVelocityPerpendicular ? along : random.Coin ? across : -across);
    }

    (Vector2 Position, Vector2 Direction) PickInBox(Rng random)
    {
        var position = new Vector2(random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f));
        var normal = Vector2.Zero;
        if (BoxEmissionMode != BoxEmissionMode.Volume)
        {
            // One coordinate is fixed to a side and the other stays random, still in a box of size
            // 1. The four sides are equally likely, whatever BoxSize is.
            bool isUpright = random.Coin;
            float side = random.Coin ? 1 : -1;
            normal = isUpright ? new Vector2(side, 0) : new Vector2(0, side);
            position = isUpright ? new Vector2(side / 2, position.Y) : new Vector2(position.X, side / 2);
        }

        position *= BoxSize;
        // Takes precedence over the mode, so even particles on a side may set out anywhere.
        if (!BoxVelocityOutward) return (position, random.OnCircle());
        return (position, BoxEmissionMode == BoxEmissionMode.Surface ? normal : Normalize(position));
    }

    /// <summary>
    /// Normalizing a vector of length 0 would give NaN, so very short ones become zero.
    /// </summary>
    static Vector2 Normalize(Vector2 v) => v.LengthSquared() > 1e-10f ? Vector2.Normalize(v) : Vector2.Zero;
}
