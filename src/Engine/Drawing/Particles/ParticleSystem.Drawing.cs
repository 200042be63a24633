/*
 * Turns particles into quads, for a camera or for a canvas. Draw notes that the system is in view,
 * draws the trails, then leaves meshes to DrawBodies and the rest to DrawFlat. DrawFlat and
 * FillForCanvas both take the slot from InOrder and the quad from QuadOf, where a null camera
 * means a canvas. PlaceOfSpace gives the matrix from simulation space to the world. The sort
 * arrays are static and hold the order of one system at a time, so SortByDistance must run just
 * before InOrder is used with a distance order.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

public sealed partial class ParticleSystem
{
    static int[] s_order = new int[64];
    static float[] s_distances = new float[64];

    void ISortedDrawable.Draw(in DrawContext context)
    {
        if (m_effect == null) return;
        // Comes before the check for particles: a culled system that is still empty must count as
        // seen, or WaitsUnseen would keep it paused and it would never spawn any.
        CheckView(context, m_effect);
        if (m_count == 0) return;
        MarkSeen();
        if (m_effect.Trails != null) DrawTrails(context, m_effect.Trails);
        if (m_effect.Look.Mode == ParticleMode.Mesh) DrawBodies(context, m_effect.Look);
        else if (!IsBatched) DrawFlat(context, m_count);
    }

    /// <summary>Draws the particles that aren't meshes, in one call with others of their kind drawn just before.</summary>
    /// <returns>How many there were, up to <paramref name="max"/>.</returns>
    public int DrawFlat(in DrawContext context, int max)
    {
        int count = Math.Min(m_count, max);
        if (count == 0 || m_effect == null || m_effect.Look.Mode is ParticleMode.Mesh or ParticleMode.Hidden) return 0;
        var (effect, look) = (m_effect, m_effect.Look);
        var sprites = look.Sprites;
        BeginQuads(context, sprites.Length > 0 ? sprites[0].Texture : Dot);
        var place = PlaceOfSpace(out float scale);
        var extras = Span<QuadExtras>.Empty;
        bool hasExtras = context.Quads.TakesExtras;
        var quads = hasExtras ? context.Quads.Add(count, out extras) : context.Quads.Add(count);
        var axes = AxesOf(context.Camera.Owner, look.AllowRoll && look.Mode != ParticleMode.Upright);
        if (look.Order >= ParticleOrder.FarthestFirst) SortByDistance(context.Camera, place);
        for (int i = 0; i < count; i++)
        {
            ref readonly var particle = ref m_particles[InOrder(i, look.Order)];
            // The quads are already reserved, so a particle that is gone leaves an empty one and
            // still counts in the result.
            quads[i] = particle.IsGone ? default : QuadOf(particle, effect, place, scale, axes, context.Camera);
            if (hasExtras) extras[i] = ExtrasOf(particle, effect);
        }

        return count;
    }

    /// <summary>
    /// Gives the particles that aren't meshes as quads in the world that face the same way as a canvas. Their colours aren't
    /// premultiplied.
    /// </summary>
    /// <returns>How many there are.</returns>
    internal int FillForCanvas(Span<Quad> quads, SceneObject canvas, out Texture texture, out float additive)
    {
        (texture, additive) = (Dot, 0);
        if (m_effect == null || m_effect.Look.Mode is ParticleMode.Mesh or ParticleMode.Hidden) return 0;
        var look = m_effect.Look;
        if (look.Sprites.Length > 0) texture = look.Sprites[0].Texture;
        additive = look.Additive;
        var place = PlaceOfSpace(out float scale);
        var axes = AxesOf(canvas, allowRoll: true);
        // Without a camera nothing is sorted by distance, and s_order may hold another system's
        // slots, so age decides instead.
        var order = look.Order >= ParticleOrder.FarthestFirst ? ParticleOrder.OldestFirst : look.Order;
        int count = 0;
        for (int i = 0; i < m_count; i++)
        {
            ref readonly var particle = ref m_particles[InOrder(i, order)];
            // Unlike in DrawFlat, particles that are gone are left out and the quads move up.
            if (!particle.IsGone) quads[count++] = QuadOf(particle, m_effect, place, scale, axes, null);
        }

        return count;
    }

    Quad QuadOf(in Particle particle, ParticleEffect effect, in Matrix4x4 place, float scale, in Axes axes, Camera? camera)
    {
        var look = effect.Look;
        var (size, color) = SizeAndColor(particle, effect);
        var center = Vector3.Transform(particle.Position, place);
        // Alignment is tested after the named modes, so it has no effect on those.
        var (right, up) = look.Mode switch
        {
            ParticleMode.Stretched => Stretch(
                Vector3.TransformNormal(particle.Way, place)
                    - (camera != null ? camera.Velocity * look.CameraVelocityScale : default),
                look, axes),
            ParticleMode.Flat => Turn(Vector3.UnitX, Vector3.UnitZ, particle.Rotation.Z),
            ParticleMode.Upright => Turn(axes.Right, Vector3.UnitY, particle.Rotation.Z),
            ParticleMode.Fixed => Turn(Owner.Right, Owner.Up, particle.Rotation.Z),
            ParticleMode.Tumbling => SidesOf(TurnOf(particle, effect, place, axes)),
            _ when look.Alignment != null => SidesOf(TurnOf(particle, effect, place, axes)),
            _ => Turn(axes.Right, axes.Up, particle.Rotation.Z),
        };
        var (proportion, uv) = Picture(particle, look);
        if ((look.AnimatedUvs & UvChannels.First) == 0) uv = s_wholeUv;
        // Only the width is measured, but the factor goes into scale and so changes height and
        // depth offset too. It must be applied before they are worked out.
        if (look.SizeInView is { } bounds && camera != null) scale *= FitIntoView(size.X * scale, bounds, center, camera);
        // Uses the sides before they get their lengths, or the shift would also grow with width
        // times height.
        if (look.DepthOffset != 0) center += Vector3.Cross(right, up) * (look.DepthOffset * size.Z * scale);
        right *= size.X * scale / 2 * proportion.X;
        up *= size.Y * scale / 2 * proportion.Y;
        // The sides are half extents, hence the 2: at width 4 right is 2 long, and an offset of
        // 0.5 shifts by 2, half the width.
        return new Quad(
            center + (right * look.Offset.X + up * look.Offset.Y) * 2,
            camera != null ? Blend(color, look.Additive) : color.ToRgba32(),
            right, up, uv);
    }

    /// <summary>What the particles move along with; null if they go their own way.</summary>
    SceneObject? SpaceObject(ParticleEffect effect) => effect.Space switch
    {
        ParticleSpace.Local => Owner,
        ParticleSpace.Anchor when Anchor != null => Anchor,
        _ => null,
    };

    /// <summary>
    /// The matrix moves only the centres; callers multiply sizes by scale themselves. Without a
    /// space object positions are already in the world, so the matrix is the identity.
    /// </summary>
    Matrix4x4 PlaceOfSpace(out float scale)
    {
        var effect = m_effect!;
        scale = ScaleNow(effect);
        var space = SpaceObject(effect);
        if (space == null) return Matrix4x4.Identity;
        if (effect.Scaling == ParticleScaling.All || space != Owner) return space.LocalToWorld;
        // Leaves out the parents' scale: with ParticleScaling.Own, a local scale of 2 under a
        // parent scaled by 3 gives 2, not 6.
        var place = Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(space.Rotation);
        place.Translation = space.Position;
        return place;
    }

    /// <summary>The inverse of <see cref="PlaceOfSpace"/>.</summary>
    Matrix4x4 WorldToSpace(in Matrix4x4 place)
    {
        // Takes the same branches as PlaceOfSpace, so the two must change together.
        var space = SpaceObject(m_effect!);
        if (space == null) return Matrix4x4.Identity;
        if (m_effect!.Scaling == ParticleScaling.All || space != Owner) return space.WorldToLocal;
        Matrix4x4.Invert(place, out var inverse);
        return inverse;
    }

    /// <summary>
    /// With 5 particles and m_oldest at 3, the youngest is ByAge(4), slot (3 + 4) % 5 = 2, the one
    /// reused last.
    /// </summary>
    int InOrder(int index, ParticleOrder order) => order switch
    {
        ParticleOrder.OldestFirst => ByAge(index),
        ParticleOrder.YoungestFirst => ByAge(m_count - 1 - index),
        ParticleOrder.FarthestFirst => s_order[index],
        _ => s_order[m_count - 1 - index],
    };

    /// <summary>The slot of a particle by age, 0 for the oldest.</summary>
    int ByAge(int index) => m_oldest == 0 ? index : (m_oldest + index) % m_count;

    void SortByDistance(Camera camera, in Matrix4x4 place)
    {
        if (s_order.Length < m_count) (s_order, s_distances) = (new int[m_count * 2], new float[m_count * 2]);
        // Distances are negated so that the ascending sort puts the farthest first: 3, 9 and 5
        // give the slots 1, 2, 0. The opposite order reads them from the end.
        for (int i = 0; i < m_count; i++)
            (s_order[i], s_distances[i]) = (i, -camera.DistanceOf(Vector3.Transform(m_particles[i].Position, place)));
        s_distances.AsSpan(0, m_count).Sort(s_order.AsSpan(0, m_count));
    }

    /// <summary>The factor that keeps a size within bounds, given as parts of the picture's height.</summary>
    static float FitIntoView(float size, Vector2 bounds, Vector3 center, Camera camera)
    {
        // The height of the view at the particle: with M22 = 1 and distance 10 it is 20, so bounds
        // of 0.01 and 0.5 allow sizes from 0.2 to 10, and a size of 40 gives the factor 0.25.
        float height = 2 / camera.Projection.M22 * (camera.Orthographic ? 1 : MathF.Max(camera.DistanceOf(center), 1e-3f));
        // The upper bound is raised to the lower if need be, since Math.Clamp throws when they are
        // reversed.
        return size > 0 ? Math.Clamp(size, bounds.X * height, MathF.Max(bounds.X, bounds.Y) * height) / size : 1;
    }

    /// <summary>
    /// Premultiplies the colour, then lowers only alpha: red 1 and alpha 0.5 with additive 1 become
    /// 0.5 and 0, which adds light without covering what lies behind.
    /// </summary>
    static uint Blend(Color color, float additive) =>
        new Color(color.R * color.A, color.G * color.A, color.B * color.A, color.A * (1 - additive)).ToRgba32();
}
