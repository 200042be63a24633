using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

public sealed partial class ParticleSystem
{
    static int[] s_order = new int[64];
    static float[] s_distances = new float[64];

    SceneRenderer.InstanceFiller? m_fillInstances;

    void ISortedDrawable.Draw(in DrawContext context)
    {
        if (m_count == 0 || m_effect == null) return;
        MarkSeen();
        if (m_effect.Trails != null) DrawTrails(context, m_effect.Trails);
        var look = m_effect.Look;
        if (look.Mode == ParticleMode.Mesh)
        {
            context.Quads.MakeWay();
            CameraLoop.Scene.DrawMeshes(this, look.Mesh, m_count, m_fillInstances ??= FillInstances);
            return;
        }

        if (!IsBatched) DrawFlat(context, m_count);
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
        if (look.Order == ParticleOrder.FarthestFirst) SortByDistance(context.Camera, place);
        for (int i = 0; i < count; i++)
        {
            ref readonly var particle = ref m_particles[InOrder(i, look.Order)];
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
        var order = look.Order == ParticleOrder.FarthestFirst ? ParticleOrder.OldestFirst : look.Order;
        int count = 0;
        for (int i = 0; i < m_count; i++)
        {
            ref readonly var particle = ref m_particles[InOrder(i, order)];
            if (!particle.IsGone) quads[count++] = QuadOf(particle, m_effect, place, scale, axes, null);
        }

        return count;
    }

    Quad QuadOf(in Particle particle, ParticleEffect effect, in Matrix4x4 place, float scale, in Axes axes, Camera? camera)
    {
        var look = effect.Look;
        var (size, color) = SizeAndColor(particle, effect);
        var (right, up) = look.Mode switch
        {
            ParticleMode.Stretched => Stretch(
                Vector3.TransformNormal(particle.Way, place)
                    - (camera != null ? camera.Velocity * look.CameraVelocityScale : default),
                look, axes),
            ParticleMode.Flat => Turn(Vector3.UnitX, Vector3.UnitZ, particle.Rotation.Z),
            ParticleMode.Upright => Turn(axes.Right, Vector3.UnitY, particle.Rotation.Z),
            ParticleMode.Fixed => Turn(Owner.Right, Owner.Up, particle.Rotation.Z),
            ParticleMode.Tumbling => Tumble(particle, effect),
            _ => Turn(axes.Right, axes.Up, particle.Rotation.Z),
        };
        var center = Vector3.Transform(particle.Position, place);
        var (proportion, uv) = Picture(particle, look);
        if (look.SizeInView is { } bounds && camera != null) scale *= FitIntoView(size.X * scale, bounds, center, camera);
        right *= size.X * scale / 2 * proportion.X;
        up *= size.Y * scale / 2 * proportion.Y;
        return new Quad(
            center + (right * look.Offset.X + up * look.Offset.Y) * 2,
            camera != null ? Blend(color, look.Additive) : color.ToRgba32(),
            right, up, uv);
    }

    void FillInstances(Span<MeshInstance> instances, MaterialShader shader, Material material)
    {
        var effect = m_effect!;
        var place = PlaceOfSpace(out float scale);
        int custom1 = shader.SlotOf(QuadExtras.Custom1Name), custom2 = shader.SlotOf(QuadExtras.Custom2Name);
        for (int i = 0; i < instances.Length; i++)
        {
            ref readonly var particle = ref m_particles[i];
            var (size, color) = SizeAndColor(particle, effect);
            var matrix = Matrix4x4.CreateScale(particle.IsGone ? default : size * scale)
                * Matrix4x4.CreateFromQuaternion(TurnOf(particle, effect));
            matrix.Translation = Vector3.Transform(particle.Position, place);
            instances[i].SetPlace(matrix);
            shader.Fill(instances[i].Properties, material, OverridesOrNone);
            instances[i].Properties[0] *= color.ToVector4();
            if (custom1 >= 0) instances[i].Properties[custom1] = NumbersOf(effect.Custom1, particle, VaryCustom1);
            if (custom2 >= 0) instances[i].Properties[custom2] = NumbersOf(effect.Custom2, particle, VaryCustom2);
        }
    }

    static QuadExtras ExtrasOf(in Particle particle, ParticleEffect effect) => new(
        NumbersOf(effect.Custom1, particle, VaryCustom1), NumbersOf(effect.Custom2, particle, VaryCustom2),
        new Vector4(particle.Way, particle.Life));

    static Vector4 NumbersOf(ParticleNumbers? numbers, in Particle particle, uint use) =>
        numbers != null ? numbers.Evaluate(particle.Life, particle.Vary(use)) : default;

    /// <summary>What the particles move along with; null if they go their own way.</summary>
    SceneObject? SpaceObject(ParticleEffect effect) => effect.Space switch
    {
        ParticleSpace.Local => Owner,
        ParticleSpace.Anchor when Anchor != null => Anchor,
        _ => null,
    };

    Matrix4x4 PlaceOfSpace(out float scale)
    {
        var effect = m_effect!;
        scale = ScaleNow(effect);
        var space = SpaceObject(effect);
        if (space == null) return Matrix4x4.Identity;
        if (effect.Scaling == ParticleScaling.All || space != Owner) return space.LocalToWorld;
        var place = Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(space.Rotation);
        place.Translation = space.Position;
        return place;
    }

    /// <summary>The inverse of <see cref="PlaceOfSpace"/>.</summary>
    Matrix4x4 WorldToSpace(in Matrix4x4 place)
    {
        var space = SpaceObject(m_effect!);
        if (space == null) return Matrix4x4.Identity;
        if (m_effect!.Scaling == ParticleScaling.All || space != Owner) return space.WorldToLocal;
        Matrix4x4.Invert(place, out var inverse);
        return inverse;
    }

    int InOrder(int index, ParticleOrder order) => order switch
    {
        ParticleOrder.OldestFirst => ByAge(index),
        ParticleOrder.YoungestFirst => ByAge(m_count - 1 - index),
        _ => s_order[index],
    };

    /// <summary>The slot of a particle by age, 0 for the oldest.</summary>
    int ByAge(int index) => m_oldest == 0 ? index : (m_oldest + index) % m_count;

    void SortByDistance(Camera camera, in Matrix4x4 place)
    {
        if (s_order.Length < m_count) (s_order, s_distances) = (new int[m_count * 2], new float[m_count * 2]);
        for (int i = 0; i < m_count; i++)
            (s_order[i], s_distances[i]) = (i, -camera.DistanceOf(Vector3.Transform(m_particles[i].Position, place)));
        s_distances.AsSpan(0, m_count).Sort(s_order.AsSpan(0, m_count));
    }

    /// <summary>The factor that keeps a size within bounds, given as parts of the picture's height.</summary>
    static float FitIntoView(float size, Vector2 bounds, Vector3 center, Camera camera)
    {
        float height = 2 / camera.Projection.M22 * (camera.Orthographic ? 1 : MathF.Max(camera.DistanceOf(center), 1e-3f));
        return size > 0 ? Math.Clamp(size, bounds.X * height, MathF.Max(bounds.X, bounds.Y) * height) / size : 1;
    }

    static uint Blend(Color color, float additive) =>
        new Color(color.R * color.A, color.G * color.A, color.B * color.A, color.A * (1 - additive)).ToRgba32();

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
        if (allowRoll || level.LengthSquared() < 1e-8f) return new Axes(right, up, forward);
        right = Vector3.Normalize(level);
        return new Axes(right, Vector3.Cross(forward, right), forward);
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

    (Vector3 Right, Vector3 Up) Tumble(in Particle particle, ParticleEffect effect)
    {
        var turn = TurnOf(particle, effect);
        return (Vector3.Transform(Vector3.UnitX, turn), Vector3.Transform(Vector3.UnitY, turn));
    }

    /// <summary>By all three angles if they are given; otherwise each turns about an axis of its own.</summary>
    Quaternion TurnOf(in Particle particle, ParticleEffect effect)
    {
        var look = effect.Look;
        if (effect.RotationX != null || effect.RotationY != null || look.SpinX != null || look.SpinY != null)
            return Owner.Rotation * Angles.FromEuler(particle.Rotation with { Z = -particle.Rotation.Z });
        var axis = new Vector3(
            particle.Vary(VaryAxis) - 0.5f, particle.Vary(VaryAxis + 10) - 0.5f, particle.Vary(VaryAxis + 20) - 0.5f);
        var start = Quaternion.CreateFromAxisAngle(Vector3.UnitY, particle.Vary(VaryTurn) * MathF.Tau);
        return Quaternion.CreateFromAxisAngle(
            Vector3.Normalize(axis + new Vector3(0.01f)), particle.Rotation.Z * Angles.ToRadians) * start;
    }

    readonly record struct Axes(Vector3 Right, Vector3 Up, Vector3 Forward);
}
