using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Creates patches and places them facing the camera.</summary>
public sealed partial class GroundPatches
{
    const float SeedRange = 50;

    /// <summary>Shared by all patches of a sprite.</summary>
    readonly Dictionary<Sprite, Mesh> m_meshes = [];

    /// <summary>Deterministic: the same position always gets the same sprite.</summary>
    static Sprite PickSprite(Vector3 position, Sprite main, List<Sprite> variants)
    {
        if (variants.Count == 0) return main;
        int hash = unchecked((Cell(position.X) * 73856093) ^ (Cell(position.Y) * 19349663) ^ (Cell(position.Z) * 83492791));
        int pick = (hash & int.MaxValue) % (variants.Count + 1);
        return pick == 0 || variants[pick - 1] == null ? main : variants[pick - 1];
    }

    static int Cell(float coordinate) => (int)MathF.Round(coordinate * 10);

    Patch BuildPatch(Sprite sprite, string label, Vector3 seed, int sortingOrder, bool hasDepth)
    {
        var place = new SceneObject($"GroundPatch ({label}, {sprite.Name})", Owner);
        var mesh = GetMesh(sprite);
        var renderer = AddRenderer(place, mesh, m_material!, label, sortingOrder, isLit: true);
        var depth = hasDepth && m_depthMaterial != null
            ? AddRenderer(new SceneObject("FloorDepth", place), mesh, m_depthMaterial, label, sortingOrder, isLit: false)
            : null;
        return new Patch(place, sprite, renderer, depth)
        {
            NoiseSeed = new Vector2(
                Mathx.Repeat(seed.Z * 3.17f + seed.X * 7.31f, SeedRange),
                Mathx.Repeat(seed.Z * 5.77f - seed.X * 2.39f, SeedRange)),
        };
    }

    static MeshRenderer AddRenderer(SceneObject place, Mesh mesh, Material template, string label, int sortingOrder, bool isLit)
    {
        var renderer = place.Add<MeshRenderer>();
        renderer.Mesh = mesh;
        renderer.Material = new Material(template) { Name = $"{template.Name} ({label})" };
        renderer.Shadows = ShadowMode.Off;
        renderer.ReceivesShadows = isLit;
        renderer.SortingOrder = sortingOrder;
        return renderer;
    }

    Mesh GetMesh(Sprite sprite)
    {
        if (m_meshes.TryGetValue(sprite, out var known)) return known;
        var builder = new MeshBuilder();
        var (uv, corner) = (sprite.TextureCoordinates, -sprite.Pivot * sprite.Size);
        for (int i = 0; i < 4; i++)
        {
            var share = new Vector2(i & 1, i >> 1);
            var texturePoint = new Vector2(uv.X + share.X * (uv.Z - uv.X), uv.Y + share.Y * (uv.W - uv.Y));
            builder.Add(new Vector3(corner + share * sprite.Size, 0), -Vector3.UnitZ, texturePoint);
        }

        builder.Grid(0, 2, 2);
        return m_meshes[sprite] = builder.Build(sprite.Name);
    }

    /// <summary>Places a patch in front of a foot point, scaled to look as large as it would at that point.</summary>
    /// <param name="patch">To be placed.</param>
    /// <param name="foot">On the floor.</param>
    /// <param name="pullIn">Distance from the foot towards the camera.</param>
    /// <param name="scale">In the world, before perspective.</param>
    /// <param name="camera">The one that it faces.</param>
    /// <param name="rise">From 0, under the ground, to 1.</param>
    void Place(Patch patch, Vector3 foot, float pullIn, Vector2 scale, Camera camera, float rise)
    {
        var eye = camera.Owner;
        float size = 1;
        if (camera.Orthographic) foot -= eye.Forward * pullIn;
        else
        {
            float distance = MathF.Max(Vector3.Distance(eye.Position, foot), 0.0001f);
            size = MathF.Max((distance - pullIn) / distance, 0.05f);
            foot = Vector3.Lerp(eye.Position, foot, size);
        }

        if (rise < 1)
        {
            float bottom = m_meshes[patch.Sprite].Bounds.Min.Y;
            foot += eye.Up * ((1 - rise) * size * (bottom - m_heapRisePivot * patch.Sprite.Size.Y) * scale.Y);
        }

        patch.WorldScale = scale;
        patch.Transform.SetPlace(foot, eye.Rotation);
        patch.Transform.LocalScale =
            size * new Vector3(scale.X, scale.Y * rise, scale.X) / Vector3.Max(Owner.LossyScale, new Vector3(1e-6f));
    }

    /// <param name="patch">The one to paint.</param>
    /// <param name="axis">Of the pole or body, seen from above.</param>
    /// <param name="baseRadius">Of the pole or body.</param>
    /// <param name="depthRadius">How far before the axis the patch stands.</param>
    /// <param name="alpha">Opacity.</param>
    void PushMaterial(Patch patch, Vector2 axis, float baseRadius, float depthRadius, float alpha)
    {
        var values = patch.Material.Values;
        values.CopyFrom(m_material!.Values);
        values.Set(Material.MainTextureValue, patch.Sprite.Texture);
        var color = m_material.Values.GetColor(Material.ColorValue) * m_color;
        values.Set(Material.ColorValue, color.WithAlpha(color.A * alpha));
        if (m_ground.Ground != null) values.Set(GroundMaterial.ShadowColorValue, m_ground.Ground.ShadowColor);
        var maskSize = new Vector4(patch.Sprite.Size * patch.WorldScale, patch.NoiseSeed.X, patch.NoiseSeed.Y);
        values.Set(PatchValues.MaskSize, maskSize);
        values.Set(PatchValues.Pole, new Vector4(axis, baseRadius, depthRadius));
        if (patch.DepthRenderer == null) return;
        var depth = patch.DepthRenderer.Material!.Values;
        depth.CopyFrom(m_depthMaterial!.Values);
        depth.Set(Material.MainTextureValue, patch.Sprite.Texture);
        depth.Set(PatchValues.MaskSize, maskSize);
        foreach (var slider in PatchValues.Sliders) depth.Set(slider, m_material.Values.GetFloat(slider));
    }
}
