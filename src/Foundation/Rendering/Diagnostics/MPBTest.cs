using Engine.Drawing;
using Engine.Objects;

namespace Foundation.Rendering;

/// <summary>Tries out a renderer's own brightness with a shader that knows "_AdditiveBrightness", while others keep that of the material.</summary>
public sealed class MPBTest : Component
{
    static readonly ShaderProperty s_additiveBrightness = new("_AdditiveBrightness");

    [Authored] public bool SetBrightness { get; set; }

    [Authored] public float Brightness { get; set; } = 0.75f;

    public override void OnLateUpdate()
    {
        if (SetBrightness && Get<Renderer>() is var renderer && renderer != null) renderer.Overrides.Set(s_additiveBrightness, Brightness);
    }
}
