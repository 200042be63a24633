using Engine.Drawing;
using Engine.UI;

namespace Core.Gameplay;

/// <summary>Keeps a canvas attached to an enabled camera, since cameras change with the scenes.</summary>
public sealed class CameraFinder : Component
{
    /// <summary>Defaults to the canvas on the same object.</summary>
    [Authored] public Canvas? Canvas { get; set; }

    public override void OnEnable()
    {
        if (Canvas == null) Canvas = Get<Canvas>();
        if (Canvas != null && Canvas.Camera == null) Canvas.Camera = Camera.Main;
    }

    public override void OnLateUpdate()
    {
        if (Canvas != null && (Canvas.Camera == null || !Canvas.Camera.IsActiveAndEnabled)) Canvas.Camera = Camera.Main;
    }
}
