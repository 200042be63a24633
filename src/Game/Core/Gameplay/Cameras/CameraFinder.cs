using Engine.Drawing;
using Engine.UI;

namespace Core.Gameplay;

/// <summary>Keeps a canvas before a camera that is on, since cameras change with the scenes.</summary>
public sealed class CameraFinder : Component
{
    /// <summary>The one on the same object if none is named.</summary>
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
