using Engine.Objects;
using Engine.UI;
using Foundation.Cameras;

namespace Foundation.UIStates;

/// <summary>Gives the canvas on its object the main camera each time the screen is shown, unless it has one.</summary>
public sealed class UIIdentityOwnerCanvasCameraUpdater : Component
{
    public override void OnEnable()
    {
        var canvas = Get<Canvas>();
        if (canvas != null && canvas.Camera == null) canvas.Camera = CameraTag.MainCamera;
    }
}
