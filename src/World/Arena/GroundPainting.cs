/*
 * Describes the background sprite as a world-space rectangle in global shader values, which stay
 * set until the next call overwrites them. A false result leaves the earlier values in place, and
 * GroundPatches then clears its patches.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Passes the ground's texture and placement to the shaders of patches and sand.</summary>
static class GroundPainting
{
    /// <summary>False if there is no background to pass.</summary>
    public static bool Push(SpriteRenderer? background, float floorHeight, float shadowAlpha)
    {
        if (background == null || background.Sprite == null) return false;
        var (sprite, place) = (background.Sprite, background.Owner);
        // Moves the origin from the pivot to the sprite's middle: a pivot of (0.5, 0) and a size
        // of 4 by 2 give (0, 1).
        var box = Bounds.Around(new Vector3((new Vector2(0.5f) - sprite.Pivot) * sprite.Size, 0), new Vector3(sprite.Size, 0));
        var scale = place.LossyScale;
        var globals = ShaderValues.Global;
        var area = sprite.TextureCoordinates;
        globals.Set(PatchValues.Background, sprite.Texture);
        globals.Set(PatchValues.PlaneOrigin, new Vector4(place.ToWorld(box.Center), 0));
        globals.Set(PatchValues.PlaneRight, new Vector4(background.FlipX ? -place.Right : place.Right, box.Size.X * scale.X));
        globals.Set(PatchValues.PlaneUp, new Vector4(background.FlipY ? -place.Up : place.Up, box.Size.Y * scale.Y));
        // Turns two corners into corner and size: (0.25, 0, 0.75, 1) becomes (0.25, 0, 0.5, 1).
        globals.Set(PatchValues.UvRect, new Vector4(area.X, area.Y, area.Z - area.X, area.W - area.Y));
        globals.Set(PatchValues.Floor, new Vector4(floorHeight, shadowAlpha, 0, 0));
        return true;
    }
}
