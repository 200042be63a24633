using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Helpers shared by water, sand and patches: the camera, and meshes built in world units.</summary>
static class ArenaSpace
{
    /// <summary>Late-update order: floors after the tables and the camera, then what lies on the floors.</summary>
    public const int FloorOrder = 50, WakeOrder = 60;

    public static Camera? Camera
    {
        get
        {
            var camera = LevelInPlay.Current != null ? LevelInPlay.Current.GameplayCamera : null;
            return camera != null && camera.IsActiveAndEnabled ? camera : Camera.Main;
        }
    }

    /// <summary>The height of the water, the sand or the ground, whichever the arena has.</summary>
    public static float? FloorHeight =>
        WaterSurface.Instance != null && WaterSurface.Instance.IsActiveAndEnabled ? WaterSurface.Instance.SurfaceHeight
        : SandTerrain.Active != null ? SandTerrain.Active.FloorHeight
        : Ground.Current != null ? Ground.Current.Height : null;

    /// <summary>Puts an object above the world's origin, unturned and at scale 1, however its arena is scaled.</summary>
    public static void AlignToWorld(SceneObject place, float height = 0)
    {
        var outer = place.Parent != null ? place.Parent.LossyScale : Vector3.One;
        var scale = new Vector3(SafeInverse(outer.X), SafeInverse(outer.Y), SafeInverse(outer.Z));
        var position = new Vector3(0, height, 0);
        bool isAligned = Vector3.DistanceSquared(place.Position, position) < 1e-8f
            && MathF.Abs(place.Rotation.W) > 0.999999f
            && Vector3.DistanceSquared(place.LocalScale, scale) < 1e-10f;
        if (isAligned) return;
        place.SetPlace(position, Quaternion.Identity);
        place.LocalScale = scale;
    }

    /// <summary>A child that shows a mesh of its own and casts no shadow.</summary>
    public static MeshRenderer AddSurface(SceneObject parent, string name, Material? material, bool receivesShadows = false)
    {
        var renderer = new SceneObject(name, parent).Add<MeshRenderer>();
        (renderer.Mesh, renderer.Shadows, renderer.ReceivesShadows) = (new Mesh(name), ShadowMode.Off, receivesShadows);
        if (material != null) renderer.Material = material;
        return renderer;
    }

    /// <summary>The direction as seen from above, or the fallback if it points straight up or down.</summary>
    public static Vector3 Flatten(Vector3 direction, Vector3 fallback)
    {
        direction.Y = 0;
        return direction.LengthSquared() < 1e-6f ? fallback : Vector3.Normalize(direction);
    }

    public static float FlatDistance(Vector3 a, Vector3 b) => ((a - b) with { Y = 0 }).Length();

    /// <summary>Eases from 0 to 1 over a duration; 1 at once if there is none.</summary>
    public static float Eased(double elapsed, float duration) =>
        duration > 0 ? Mathx.SmoothStep(Math.Clamp((float)(elapsed / duration), 0, 1)) : 1;

    static float SafeInverse(float value) => MathF.Abs(value) > 1e-6f ? 1 / value : 1;
}
