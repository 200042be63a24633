using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

public sealed partial class ParticleSystem
{
    const uint VaryFrame = 20, VarySize = 21, VaryColor = 22, VaryAxis = 23, VaryTurn = 24, VaryHeight = 25;

    static Texture? s_dot;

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

    /// <summary>Draws the particles that are no bodies, the oldest first, in one call with others of their kind that were drawn just before.</summary>
    /// <returns>How many there were, up to <paramref name="max"/>.</returns>
    public int DrawFlat(in DrawContext context, int max)
    {
        int count = Math.Min(m_count, max);
        if (count == 0 || m_effect == null || m_effect.Look.Mode == ParticleMode.Mesh) return 0;
        var look = m_effect.Look;
        var sprites = look.Sprites;
        BeginQuads(context, sprites.Length > 0 ? sprites[0].Texture : Dot);
        var place = PlaceOfSpace(out float scale);
        var quads = context.Quads.Add(count);
        var axes = new Axes(context.Camera.Owner.Right, context.Camera.Owner.Up, context.Camera.Owner.Forward);
        for (int i = 0; i < quads.Length; i++)
        {
            ref readonly var particle = ref m_particles[i];
            var (size, color) = SizeAndColor(particle, look);
            var (right, up) = look.Mode switch
            {
                ParticleMode.Stretched => Stretch(particle, place, look, axes),
                ParticleMode.Flat => Turn(Vector3.UnitX, Vector3.UnitZ, particle.Rotation),
                ParticleMode.Tumbling => Tumble(particle),
                _ => Turn(axes.Right, axes.Up, particle.Rotation),
            };
            float half = size * scale / 2;
            var (proportion, uv) = Picture(particle, look);
            right *= half * proportion.X;
            up *= half * proportion.Y;
            var center = Vector3.Transform(particle.Position, place) + (right * look.Offset.X + up * look.Offset.Y) * 2;
            quads[i] = new Quad(center, Blend(color, look.Additive), right, up, uv);
        }

        return count;
    }

    void FillInstances(Span<MeshInstance> instances, MaterialShader shader, Material material)
    {
        var place = PlaceOfSpace(out float scale);
        for (int i = 0; i < instances.Length; i++)
        {
            ref readonly var particle = ref m_particles[i];
            var (size, color) = SizeAndColor(particle, m_effect!.Look);
            var matrix = Matrix4x4.CreateScale(size * scale) * Matrix4x4.CreateFromQuaternion(TumbleTurn(particle));
            matrix.Translation = Vector3.Transform(particle.Position, place);
            instances[i].SetPlace(matrix);
            shader.Fill(instances[i].Properties, material, OverridesOrNone);
            instances[i].Properties[0] *= color.ToVector4();
        }
    }

    Matrix4x4 PlaceOfSpace(out float scale)
    {
        var effect = m_effect!;
        scale = effect.Scales ? ScaleOf(Owner.LocalToWorld) : 1;
        if (effect.Space == ParticleSpace.World) return Matrix4x4.Identity;
        if (effect.Scales) return Owner.LocalToWorld;
        var place = Matrix4x4.CreateFromQuaternion(Owner.Rotation);
        place.Translation = Owner.Position;
        return place;
    }

    (float Size, Color Color) SizeAndColor(in Particle particle, ParticleLook look)
    {
        float life = particle.Life, size = particle.Size;
        var color = particle.Color * Tint;
        if (look.Size != null) size *= look.Size.Evaluate(life, particle.Vary(VarySize));
        if (look.Color != null) color *= look.Color.Evaluate(life, particle.Vary(VaryColor));
        if (look.SizeBySpeed != null || look.ColorBySpeed != null)
        {
            float speed = (particle.Way.Length() - look.SpeedRange.X) / MathF.Max(look.SpeedRange.Y - look.SpeedRange.X, 1e-6f);
            if (look.SizeBySpeed != null) size *= look.SizeBySpeed.Evaluate(Math.Clamp(speed, 0, 1), particle.Vary(VarySize));
            if (look.ColorBySpeed != null) color *= look.ColorBySpeed.Evaluate(Math.Clamp(speed, 0, 1), particle.Vary(VaryColor));
        }

        return (size, color);
    }

    static uint Blend(Color color, float additive) =>
        new Color(color.R * color.A, color.G * color.A, color.B * color.A, color.A * (1 - additive)).ToRgba32();

    /// <summary>The particle's sprite: its width and height at size 1, and its part of the texture.</summary>
    static (Vector2 Proportion, Vector4 Uv) Picture(in Particle particle, ParticleLook look)
    {
        var proportion = new Vector2(1, look.Height == null ? 1 : look.Height.Evaluate(particle.Life, particle.Vary(VaryHeight)));
        var sprites = look.Sprites;
        if (sprites.Length == 0) return (proportion, new Vector4(0, 0, 1, 1));
        int columns = Math.Max((int)look.Tiles.X, 1), tiles = columns * Math.Max((int)look.Tiles.Y, 1);
        float at = look.Frames != null ? look.Frames.Evaluate(particle.Life, particle.Vary(VaryFrame)) : particle.Vary(VaryFrame);
        int frame = Math.Clamp((int)(at * sprites.Length * tiles), 0, sprites.Length * tiles - 1);
        var sprite = sprites[frame / tiles];
        var size = sprite.Area.Size / look.Tiles;
        proportion *= size / MathF.Max(size.X, size.Y);
        return (proportion, tiles == 1 ? sprite.TextureCoordinates : Tile(sprite.TextureCoordinates, look.Tiles, frame % tiles % columns, frame % tiles / columns));
    }

    /// <summary>The first tile is at the upper left.</summary>
    static Vector4 Tile(Vector4 sheet, Vector2 tiles, int column, int row)
    {
        var size = new Vector2(sheet.Z - sheet.X, sheet.W - sheet.Y) / tiles;
        var corner = new Vector2(sheet.X + column * size.X, sheet.W - (row + 1) * size.Y);
        return new Vector4(corner, corner.X + size.X, corner.Y + size.Y);
    }

    static (Vector3 Right, Vector3 Up) Turn(Vector3 right, Vector3 up, float degrees)
    {
        if (degrees == 0) return (right, up);
        var (sin, cos) = MathF.SinCos(degrees * Angles.ToRadians);
        return (right * cos - up * sin, right * sin + up * cos);
    }

    static (Vector3 Right, Vector3 Up) Stretch(in Particle particle, in Matrix4x4 place, ParticleLook look, in Axes axes)
    {
        var way = Vector3.TransformNormal(particle.Way, place);
        float speed = way.Length();
        if (speed < 1e-5f) return (axes.Right, axes.Up);
        var along = way / speed;
        var across = Vector3.Cross(along, axes.Forward);
        across = across.LengthSquared() > 1e-8f ? Vector3.Normalize(across) : axes.Right;
        return (across, along * (look.Stretch.X + look.Stretch.Y * speed));
    }

    static (Vector3 Right, Vector3 Up) Tumble(in Particle particle)
    {
        var turn = TumbleTurn(particle);
        return (Vector3.Transform(Vector3.UnitX, turn), Vector3.Transform(Vector3.UnitY, turn));
    }

    /// <summary>Each turns about an axis of its own.</summary>
    static Quaternion TumbleTurn(in Particle particle)
    {
        var axis = new Vector3(particle.Vary(VaryAxis) - 0.5f, particle.Vary(VaryAxis + 10) - 0.5f, particle.Vary(VaryAxis + 20) - 0.5f);
        var start = Quaternion.CreateFromAxisAngle(Vector3.UnitY, particle.Vary(VaryTurn) * MathF.Tau);
        return Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis + new Vector3(0.01f)), particle.Rotation * Angles.ToRadians) * start;
    }

    /// <summary>A soft white dot, for effects without a sprite.</summary>
    static Texture Dot
    {
        get
        {
            const int Size = 64;
            if (s_dot != null) return s_dot;
            s_dot = new Texture("Dot", Size, Size, mipmaps: true);
            byte[] pixels = new byte[Size * Size * 4];
            for (int i = 0; i < Size * Size; i++)
            {
                var place = new Vector2(i % Size + 0.5f, i / Size + 0.5f) / (Size / 2f) - Vector2.One;
                float light = Mathx.SmoothStep((1 - place.Length()) * 1.6f);
                pixels.AsSpan(i * 4, 4).Fill((byte)(light * 255));
            }

            s_dot.Update(0, 0, Size, Size, pixels);
            return s_dot;
        }
    }

    readonly record struct Axes(Vector3 Right, Vector3 Up, Vector3 Forward);
}
