/*
 * Works out how particles appear at one moment, without changing them. A caller builds the view
 * once from a system, a time and the axes of the view, then asks it particle by particle for a
 * quad, for the matrix of a mesh, or for the extra numbers of a shader. Quads and the size stream
 * both start from the same step, which combines the particle's own values with the look, speed and
 * noise of the effect. Orientation comes either from two side vectors or from a quaternion,
 * depending on the mode and alignment.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Shows the particles of a system as they look at this moment, to a camera or a canvas.</summary>
readonly struct ParticleView
{
    /// <summary>
    /// Keys for Vary. The axis also takes 33 and 43, and the random stream 201 to 203, so a new key
    /// must avoid those as well.
    /// </summary>
    const uint VaryCustom1 = 18, VaryCustom2 = 19, VaryAxis = 23, VaryTurn = 24, VaryFlipZ = 30, VaryRandom = 200;

    readonly ParticleEffect m_effect;
    readonly SceneObject m_emitter;
    readonly Color m_tint;
    readonly float m_time;
    /// <summary>
    /// Left at default, the axes are zero vectors, and a quad that faces the view would shrink to a
    /// point.
    /// </summary>
    readonly ViewAxes m_axes;
    readonly Camera? m_camera;

    /// <param name="system">Whose effect is there.</param>
    /// <param name="time">See <see cref="ParticleEmitter.Time"/>.</param>
    /// <param name="axes">Needed for quads and bodies.</param>
    /// <param name="camera">Null for a canvas.</param>
    public ParticleView(ParticleSystem system, float time, in ViewAxes axes = default, Camera? camera = null)
    {
        (m_effect, m_emitter, m_tint, m_time) = (system.Effect!, system.Owner, system.Tint, time);
        (m_axes, m_camera) = (axes, camera);
        // Taken once: a view that is kept while the system moves goes on using the old place and
        // scale.
        var coordinates = system.Coordinates;
        (ToWorld, Scale) = (coordinates.ToWorld, coordinates.Scale);
    }

    /// <summary>From the space of the particles.</summary>
    public Matrix4x4 ToWorld { get; }

    /// <summary>How large a particle of size 1 is in the world.</summary>
    public float Scale { get; }

    /// <summary>
    /// Size comes back without Scale, which QuadOf multiplies in later. The steps run in a fixed
    /// order, each working on the result of the one before: life, speed, then noise, which changes
    /// the size alone.
    /// </summary>
    public (Vector3 Size, Color Color) SizeAndColor(in Particle particle)
    {
        var look = m_effect.Look;
        var size = particle.Size;
        var color = particle.Color * m_tint;
        look.Apply(particle, particle.Life, ref size, ref color);
        if (look.BySpeed is { } bySpeed) bySpeed.Apply(particle, bySpeed.At(particle), ref size, ref color);
        if (m_effect.Noise != null) size *= m_effect.Noise.SwellOf(particle, m_time);
        return (size, color);
    }

    public Quad QuadOf(in Particle particle)
    {
        var look = m_effect.Look;
        var (size, color) = SizeAndColor(particle);
        var center = Vector3.Transform(particle.Position, ToWorld);
        // Alignment counts only for modes without a case of their own, since those are matched
        // first. Stretched quads ignore the particle's rotation.
        var (right, up) = look.Mode switch
        {
            ParticleMode.Stretched => Stretch(
                Vector3.TransformNormal(particle.Way, ToWorld)
                    - (m_camera != null ? m_camera.Velocity * look.CameraVelocityScale : default)),
            ParticleMode.Flat => Turn(Vector3.UnitX, Vector3.UnitZ, particle.Rotation.Z),
            ParticleMode.Upright => Turn(m_axes.Right, Vector3.UnitY, particle.Rotation.Z),
            ParticleMode.Fixed => Turn(m_emitter.Right, m_emitter.Up, particle.Rotation.Z),
            ParticleMode.Tumbling => SidesOf(TurnOf(particle)),
            _ when look.Alignment != null => SidesOf(TurnOf(particle)),
            _ => Turn(m_axes.Right, m_axes.Up, particle.Rotation.Z),
        };
        var (proportion, uv) = look.Picture(particle);
        // Only the coordinates are reset here; the proportion from Picture still shapes the quad.
        if ((look.AnimatedUvs & UvChannels.First) == 0) uv = ParticleLook.WholeUv;
        float scale = Scale;
        // Measured by the width alone, but the factor goes into the common scale, so height and
        // depth offset shrink or grow along with it.
        if (look.SizeInView is { } bounds && m_camera != null) scale *= FitIntoView(size.X * scale, bounds, center, m_camera);
        // Has to come before the sides are scaled, or their lengths would enter the cross product.
        // For a quad facing the view, a positive offset leads away from the eye.
        if (look.DepthOffset != 0) center += Vector3.Cross(right, up) * (look.DepthOffset * size.Z * scale);
        right *= size.X * scale / 2 * proportion.X;
        up *= size.Y * scale / 2 * proportion.Y;
        // The sides are half extents by now, hence the doubling: an offset of 0.5 moves the quad
        // by half its width. Only a camera gets premultiplied colour.
        return new Quad(
            center + (right * look.Offset.X + up * look.Offset.Y) * 2,
            m_camera != null ? Blend(color, look.Additive) : color.ToRgba32(),
            right, up, uv);
    }

    /// <summary>Where a particle that is a mesh stands in the world.</summary>
    public Matrix4x4 PlaceOfBody(in Particle particle, Vector3 size)
    {
        // The size is used as given; Scale is not applied here.
        var look = m_effect.Look;
        if (look.IsFlippedX(particle)) size.X = -size.X;
        if (look.IsFlippedY(particle)) size.Y = -size.Y;
        if (particle.IsAmong(look.DepthFlipped, VaryFlipZ)) size.Z = -size.Z;
        var matrix = Matrix4x4.CreateScale(size) * Matrix4x4.CreateFromQuaternion(TurnOf(particle));
        // The offset passes through the scaled matrix, so it counts in body sizes: 1 along X moves
        // a body of width 2 by two units, and a flipped axis reverses it.
        matrix.Translation = Vector3.Transform(particle.Position, ToWorld)
            + Vector3.TransformNormal(new Vector3(look.Offset, look.DepthOffset), matrix);
        return matrix;
    }

    /// <summary>What shaders of one's own get for each particle.</summary>
    public QuadExtras ExtrasOf(in Particle particle)
    {
        if (m_effect.Streams.Length == 0)
        {
            return new QuadExtras(
                NumbersOf(m_effect.Custom1, particle, VaryCustom1), NumbersOf(m_effect.Custom2, particle, VaryCustom2),
                new Vector4(particle.Way, particle.Life));
        }

        // Each stream writes four numbers, and the next overwrites those that it didn't need.
        Span<float> numbers = stackalloc float[QuadExtras.Width + 4];
        // The last stream can start at 11 and still write four numbers, up to 15 of the 16.
        // Without the spare room, CopyTo would throw from a start of 9 on.
        int count = 0;
        foreach (var stream in m_effect.Streams)
        {
            if (count >= QuadExtras.Width) break;
            StreamOf(stream, particle).CopyTo(numbers[count..]);
            count += stream.Width();
        }

        return new QuadExtras(new Vector4(numbers), new Vector4(numbers[4..]), new Vector4(numbers[8..]));
    }

    /// <summary>
    /// Position and velocity stay in the space of the particles here, whereas QuadOf takes them to
    /// the world.
    /// </summary>
    Vector4 StreamOf(ParticleStream stream, in Particle particle) => stream switch
    {
        ParticleStream.Custom1 => NumbersOf(m_effect.Custom1, particle, VaryCustom1),
        ParticleStream.Custom2 => NumbersOf(m_effect.Custom2, particle, VaryCustom2),
        ParticleStream.Random => new Vector4(
            particle.Vary(VaryRandom), particle.Vary(VaryRandom + 1), particle.Vary(VaryRandom + 2), particle.Vary(VaryRandom + 3)),
        ParticleStream.Uv2 => m_effect.Look.UvOf(particle, UvChannels.Second),
        ParticleStream.NextUv => m_effect.Look.Picture(particle, framesAhead: 1).Uv,
        ParticleStream.Center => new Vector4(particle.Position, 0),
        ParticleStream.Velocity => new Vector4(particle.Way, 0),
        ParticleStream.Size => new Vector4(SizeAndColor(particle).Size, 0),
        ParticleStream.Rotation => new Vector4(particle.Rotation, 0),
        ParticleStream.Spin => new Vector4(m_effect.SpinOf(particle), 0),
        ParticleStream.Noise => m_effect.Noise != null ? new Vector4(m_effect.Noise.WindAt(particle, m_time), 0) : default,
        _ => Vector4.CreateScalar(NumberOf(stream, particle, m_effect.Look)),
    };

    /// <summary>
    /// Frame and FrameBlend split one value: 5.25 with four frames gives frame 1 and blend 0.25.
    /// </summary>
    static float NumberOf(ParticleStream stream, in Particle particle, ParticleLook look) => stream switch
    {
        ParticleStream.Speed => particle.Way.Length(),
        ParticleStream.Life => particle.Life,
        ParticleStream.InverseLifetime => 1 / particle.Lifetime,
        ParticleStream.Frame => (int)look.FrameOf(particle) % look.FrameCount,
        ParticleStream.FrameBlend => look.FrameOf(particle) % 1,
        _ => look.Roundness,
    };

    static Vector4 NumbersOf(ParticleNumbers? numbers, in Particle particle, uint use) =>
        numbers != null ? numbers.Evaluate(particle.Life, particle.Vary(use)) : default;

    /// <summary>
    /// Positive degrees turn clockwise as seen with right and up on a page: at 90, right becomes
    /// -up and up becomes right.
    /// </summary>
    static (Vector3 Right, Vector3 Up) Turn(Vector3 right, Vector3 up, float degrees)
    {
        if (degrees == 0) return (right, up);
        var (sin, cos) = MathF.SinCos(degrees * Angles.ToRadians);
        return (right * cos - up * sin, right * sin + up * cos);
    }

    (Vector3 Right, Vector3 Up) Stretch(Vector3 way)
    {
        var look = m_effect.Look;
        float speed = way.Length();
        // Without a direction to follow, the quad faces the view; this also avoids dividing by
        // zero.
        if (speed < 1e-5f) return (m_axes.Right, m_axes.Up);
        var along = way / speed;
        var across = Vector3.Cross(along, m_axes.Forward);
        // The cross product vanishes when the particle moves straight along the view.
        across = across.LengthSquared() > 1e-8f ? Vector3.Normalize(across) : m_axes.Right;
        // Makes the length perpendicular to the view, so the quad no longer tilts into the depth
        // with the motion.
        if (look.FreeformStretching) along = Vector3.Cross(m_axes.Forward, across);
        // With a stretch of (1, 0.5), a speed of 3 makes the quad 2.5 times as long.
        return (across, along * (look.Stretch.X + look.Stretch.Y * speed));
    }

    static (Vector3 Right, Vector3 Up) SidesOf(Quaternion turn) =>
        (Vector3.Transform(Vector3.UnitX, turn), Vector3.Transform(Vector3.UnitY, turn));

    /// <summary>By all three angles if they or an alignment are given; otherwise each turns about an axis of its own.</summary>
    Quaternion TurnOf(in Particle particle)
    {
        var look = m_effect.Look;
        if (look.Alignment != null || m_effect.RotationX != null || m_effect.RotationY != null
            || look.Tilts || look.BySpeed is { Tilts: true })
        {
            // Also reached without an alignment, when only further angles are given; the emitter's
            // rotation is then the base. The particle's own angles apply first, with Z negated,
            // unlike in Turn.
            var aligned = look.Alignment switch
            {
                ParticleAlignment.View => Angles.LookRotation(m_axes.Forward, m_axes.Up),
                ParticleAlignment.World => Quaternion.Identity,
                ParticleAlignment.Eye => Along(Vector3.Transform(particle.Position, ToWorld) - m_axes.Eye, m_axes.Up),
                ParticleAlignment.Velocity => Along(Vector3.TransformNormal(particle.Way, ToWorld), Vector3.UnitY),
                _ => m_emitter.Rotation,
            };
            return aligned * Angles.FromEuler(particle.Rotation with { Z = -particle.Rotation.Z });
        }

        var axis = new Vector3(
            particle.Vary(VaryAxis) - 0.5f, particle.Vary(VaryAxis + 10) - 0.5f, particle.Vary(VaryAxis + 20) - 0.5f);
        var start = Quaternion.CreateFromAxisAngle(Vector3.UnitY, particle.Vary(VaryTurn) * MathF.Tau);
        // The small addition keeps Normalize from getting a zero vector when all three numbers are
        // 0.5. The start turn about Y is applied before the spin.
        return Quaternion.CreateFromAxisAngle(
            Vector3.Normalize(axis + new Vector3(0.01f)), particle.Rotation.Z * Angles.ToRadians) * start;
    }

    /// <summary>
    /// A direction of almost no length can't be looked along, so the emitter's rotation stands in.
    /// </summary>
    Quaternion Along(Vector3 way, Vector3 up) => way.LengthSquared() > 1e-10f ? Angles.LookRotation(way, up) : m_emitter.Rotation;

    /// <summary>The factor that keeps a size within bounds, given as parts of the picture's height.</summary>
    static float FitIntoView(float size, Vector2 bounds, Vector3 center, Camera camera)
    {
        // The height visible at the particle's distance: with a 90 degree view M22 is 1, so at
        // distance 5 it is 10. The minimum keeps it above zero at or behind the camera.
        float height = 2 / camera.Projection.M22 * (camera.Orthographic ? 1 : MathF.Max(camera.DistanceOf(center), 1e-3f));
        // Bounds of 0.1 and 0.5 then allow 1 to 5 units, and a size of 8 gets the factor 0.625.
        // Clamp throws if its minimum exceeds its maximum, so the larger bound serves as the upper
        // one.
        return size > 0 ? Math.Clamp(size, bounds.X * height, MathF.Max(bounds.X, bounds.Y) * height) / size : 1;
    }

    /// <summary>
    /// Additive lowers only the alpha: white at half opacity with additive 1 becomes (0.5, 0.5,
    /// 0.5, 0), which purely adds light.
    /// </summary>
    static uint Blend(Color color, float additive) =>
        new Color(color.R * color.A, color.G * color.A, color.B * color.A, color.A * (1 - additive)).ToRgba32();
}

/// <summary>The axes of a camera or canvas, and its place.</summary>
readonly record struct ViewAxes(Vector3 Right, Vector3 Up, Vector3 Forward, Vector3 Eye)
{
    /// <summary>Without the roll they are level, unless the camera looks straight up or down.</summary>
    public static ViewAxes Of(SceneObject camera, bool allowRoll)
    {
        var (right, up, forward) = (camera.Right, camera.Up, camera.Forward);
        // Horizontal by construction, but close to zero when the view is vertical; normalizing it
        // would then fail, so the camera's own axes are kept.
        var level = Vector3.Cross(Vector3.UnitY, forward);
        if (allowRoll || level.LengthSquared() < 1e-8f) return new ViewAxes(right, up, forward, camera.Position);
        right = Vector3.Normalize(level);
        // Needs the levelled right side from the line before, so that all three axes stay
        // perpendicular.
        return new ViewAxes(right, Vector3.Cross(forward, right), forward, camera.Position);
    }
}
