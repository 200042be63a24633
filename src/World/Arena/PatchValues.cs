using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>The properties of the patch shader.</summary>
static class PatchValues
{
    // Global: shared by all patches.
    public static readonly ShaderProperty Background = new("_GroundPatchBackground");
    public static readonly ShaderProperty PlaneOrigin = new("_GroundPatchPlaneOrigin");
    public static readonly ShaderProperty PlaneRight = new("_GroundPatchPlaneRight");
    public static readonly ShaderProperty PlaneUp = new("_GroundPatchPlaneUp");
    public static readonly ShaderProperty UvRect = new("_GroundPatchUvRect");
    public static readonly ShaderProperty Floor = new("_GroundPatchFloor");
    public static readonly ShaderProperty Debug = new("_GroundPatchDebug");

    // Set per patch.
    public static readonly ShaderProperty MaskSize = new("_GroundPatchMaskSize");
    public static readonly ShaderProperty Pole = new("_GroundPatchPole");

    /// <summary>Parameters that a patch's material shares with its depth material.</summary>
    public static readonly ShaderProperty[] Sliders =
        [new("_EdgeSoftness"), new("_ClumpAmount"), new("_GrainAmount"), new("_ClumpsPerUnit"), new("_GrainsPerUnit")];
}
