using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>The orientation of particles.</summary>
public sealed partial class ParticleSystem
{
    static (Vector3 Right, Vector3 Up) Turn(Vector3 right, Vector3 up, float degrees)
    {
        if (degrees == 0) return (right, up);
        var (sin, cos) = MathF.SinCos(degrees * Angles.ToRadians);
        return (right * cos - up * sin, right * sin + up * cos);
    }

    /// <summary>The camera's axes; without its roll they are level, unless it looks straight up or down.</summary>
    static Axes AxesOf(SceneObject camera, bool allowRoll)
    {
        var (right, up, forward) = (camera.Right, camera.Up, camera.Forward);
        var level = Vector3.Cross(Vector3.UnitY, forward);
        if (allowRoll || level.LengthSquared() < 1e-8f) return new Axes(right, up, forward, camera.Position);
        right = Vector3.Normalize(level);
        return new Axes(right, Vector3.Cross(forward, right), forward, camera.Position);
    }

    static (Vector3 Right, Vector3 Up) Stretch(Vector3 way, ParticleLook look, in Axes axes)
    {
        float speed = way.Length();
        if (speed < 1e-5f) return (axes.Right, axes.Up);
        var along = way / speed;
        var across = Vector3.Cross(along, axes.Forward);
        across = across.LengthSquared() > 1e-8f ? Vector3.Normalize(across) : axes.Right;
        if (look.FreeformStretching) along = Vector3.Cross(axes.Forward, across);
        return (across, along * (look.Stretch.X + look.Stretch.Y * speed));
    }

    static (Vector3 Right, Vector3 Up) SidesOf(Quaternion turn) =>
        (Vector3.Transform(Vector3.UnitX, turn), Vector3.Transform(Vector3.UnitY, turn));

    /// <summary>By all three angles if they or an alignment are given; otherwise each turns about an axis of its own.</summary>
    Quaternion TurnOf(in Particle particle, ParticleEffect effect, in Matrix4x4 place, in Axes axes)
    {
        var look = effect.Look;
        if (look.Alignment != null || effect.RotationX != null || effect.RotationY != null
            || look.Tilts || look.BySpeed is { Tilts: true })
        {
            var aligned = look.Alignment switch
            {
                ParticleAlignment.View => Angles.LookRotation(axes.Forward, axes.Up),
                ParticleAlignment.World => Quaternion.Identity,
                ParticleAlignment.Eye => Along(Vector3.Transform(particle.Position, place) - axes.Eye, axes.Up),
                ParticleAlignment.Velocity => Along(Vector3.TransformNormal(particle.Way, place), Vector3.UnitY),
                _ => Owner.Rotation,
            };
            return aligned * Angles.FromEuler(particle.Rotation with { Z = -particle.Rotation.Z });
        }

        var axis = new Vector3(
            particle.Vary(VaryAxis) - 0.5f, particle.Vary(VaryAxis + 10) - 0.5f, particle.Vary(VaryAxis + 20) - 0.5f);
        var start = Quaternion.CreateFromAxisAngle(Vector3.UnitY, particle.Vary(VaryTurn) * MathF.Tau);
        return Quaternion.CreateFromAxisAngle(
            Vector3.Normalize(axis + new Vector3(0.01f)), particle.Rotation.Z * Angles.ToRadians) * start;
    }

    Quaternion Along(Vector3 way, Vector3 up) => way.LengthSquared() > 1e-10f ? Angles.LookRotation(way, up) : Owner.Rotation;

    /// <summary>The axes of the camera or canvas, and its place.</summary>
    readonly record struct Axes(Vector3 Right, Vector3 Up, Vector3 Forward, Vector3 Eye);
}
