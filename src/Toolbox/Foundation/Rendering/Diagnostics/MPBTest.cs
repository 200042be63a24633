using Engine.Drawing;

namespace Foundation.Rendering;

/// <summary>Tries out a renderer's own "_AdditiveBrightness", which its shader must know; others keep the material's.</summary>
public sealed class MPBTest : Component
{
    static readonly ShaderProperty s_additiveBrightness = new("_AdditiveBrightness");

    [Authored] public bool SetBrightness { get; set; }

    [Authored] public float Brightness { get; set; } = 0.75f;

    public override void OnLateUpdate()
    {
        if (SetBrightness && Get<Renderer>() is var renderer && renderer != null)
            renderer.Overrides.Set(s_additiveBrightness, Brightness);
    }
}
