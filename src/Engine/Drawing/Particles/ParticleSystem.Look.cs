/*
 * Works out a particle's size, color and picture from its stored state, without changing the
 * particle. SizeAndColor layers the curves over life, those over speed and the noise on the spawn
 * values, and serves lights and trails too. Picture asks Frame for a running picture number and
 * turns it into a sprite, a tile and texture coordinates. Dot is a texture shared by all systems
 * and built on first use.
 */
using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>What a particle looks like at this moment of its life.</summary>
public sealed partial class ParticleSystem
{
    const uint VaryFrame = 20, VaryAxis = 23, VaryTurn = 24, VaryRow = 27, VaryFlipX = 28, VaryFlipY = 29,
        VaryFlipZ = 30, VaryMesh = 31;

    static readonly Vector4 s_wholeUv = new(0, 0, 1, 1);

    static Texture? s_dot;

    (Vector3 Size, Color Color) SizeAndColor(in Particle particle, ParticleEffect effect)
    {
        var look = effect.Look;
        var size = particle.Size;
        var color = particle.Color * Tint;
        // Both Apply calls change size and color in place, so speed and noise act on what the
        // curves over life have left.
        look.Apply(particle, particle.Life, ref size, ref color);
        if (look.BySpeed is { } bySpeed) bySpeed.Apply(particle, bySpeed.At(particle), ref size, ref color);
        if (effect.Noise != null) size *= SwellOf(particle, effect.Noise);
        return (size, color);
    }

    /// <summary>The particle's sprite: its width and height at size 1, and its part of the texture.</summary>
    static (Vector2 Proportion, Vector4 Uv) Picture(in Particle particle, ParticleLook look, int framesAhead = 0)
    {
        var (sprites, isBody) = (look.Sprites, look.Mode == ParticleMode.Mesh);
        if (sprites.Length == 0 && !isBody) return (Vector2.One, s_wholeUv);
        int columns = Math.Max((int)look.Tiles.X, 1), rows = Math.Max((int)look.Tiles.Y, 1);
        // A set TileRow counts from 1, and a negative one picks a row per particle. The clamp also
        // catches 0 and a varied value of 1.
        int firstRow = Math.Clamp(look.TileRow < 0 ? (int)(particle.Vary(VaryRow) * rows) : look.TileRow - 1, 0, rows - 1);
        int tiles = look.TileCount, count = look.FrameCount;
        // Frame may run past the count, so the remainder starts the pictures over.
        int frame = ((int)Frame(particle, look, count) + framesAhead) % count;
        var sprite = sprites.Length > 0 ? sprites[frame / tiles] : null;
        var (size, uv) = sprite != null ? (sprite.Area.Size / look.Tiles, sprite.TextureCoordinates) : (Vector2.One, s_wholeUv);
        // With 4 columns, 8 tiles per sprite and 2 sprites, frame 13 is sprite 1, tile 5, hence
        // column 1 of the second row.
        if (columns * rows > 1) uv = Tile(uv, look.Tiles, frame % tiles % columns, firstRow + frame % tiles / columns);
        // Swapping the left and right edges mirrors the picture without touching the geometry.
        if (!isBody && Is(particle, VaryFlipX, look.Flipped.X)) (uv.X, uv.Z) = (uv.Z, uv.X);
        if (!isBody && Is(particle, VaryFlipY, look.Flipped.Y)) (uv.Y, uv.W) = (uv.W, uv.Y);
        // The longer side becomes 1, so a 200 by 100 picture gives (1, 0.5).
        return (size / MathF.Max(size.X, size.Y), uv);
    }

    static Vector4 UvOf(in Particle particle, ParticleLook look, UvChannels channel) =>
        (look.AnimatedUvs & channel) != 0 ? Picture(particle, look).Uv : s_wholeUv;

    /// <summary>True for the given share of all particles.</summary>
    static bool Is(in Particle particle, uint use, float share) => share > 0 && particle.Vary(use) <= share;

    /// <summary>The number of the picture that is shown now, and how much of its time is over. It may exceed the count.</summary>
    static float Frame(in Particle particle, ParticleLook look, int count)
    {
        float random = particle.Vary(VaryFrame);
        int first = look.FirstFrame != null ? (int)FrameAt(look.FirstFrame.Evaluate(0, random), count) : 0;
        // A frame rate counts in seconds of age and takes precedence over the curves by speed and
        // by life.
        if (look.FrameRate > 0) return first + particle.Age * look.FrameRate;
        if (look.BySpeed is { Frames: not null } bySpeed)
            return first + FrameAt(bySpeed.Frames.Evaluate(bySpeed.At(particle), random), count);
        if (look.Frames == null) return look.FirstFrame != null ? first : (int)FrameAt(random, count);
        // A single cycle skips the remainder, which would turn a life of exactly 1 into 0 and show
        // the first picture again.
        float time = look.FrameCycles == 1 ? particle.Life : particle.Life * look.FrameCycles % 1;
        return first + FrameAt(look.Frames.Evaluate(time, random), count);
    }

    /// <summary>
    /// Stays just below the count, so that with 4 pictures a share of 1 gives 3.999, which
    /// truncates to the last one, 3.
    /// </summary>
    static float FrameAt(float share, int count) => Math.Clamp(share * count, 0, count - 0.001f);

    /// <summary>The first tile is at the upper left.</summary>
    static Vector4 Tile(Vector4 sheet, Vector2 tiles, int column, int row)
    {
        var size = new Vector2(sheet.Z - sheet.X, sheet.W - sheet.Y) / tiles;
        // V grows upward while rows count downward. In a whole sheet of 4 by 2 tiles, column 1 of
        // row 0 spans (0.25, 0.5) to (0.5, 1).
        var corner = new Vector2(sheet.X + column * size.X, sheet.W - (row + 1) * size.Y);
        return new Vector4(corner, corner.X + size.X, corner.Y + size.Y);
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
                // The argument falls from 1 at 0.375 of the radius to 0 at the edge; all four
                // channels get the result, so alpha fades with the color.
                float light = Mathx.SmoothStep((1 - place.Length()) * 1.6f);
                pixels.AsSpan(i * 4, 4).Fill((byte)(light * 255));
            }

            s_dot.Update(0, 0, Size, Size, pixels);
            return s_dot;
        }
    }
}
