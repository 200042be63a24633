using Engine.UI;
using Foundation.Cameras;

namespace Foundation.UIStates;

/// <summary>Gives a screen's canvas the main camera each time the screen is shown or hidden, unless it has one.</summary>
public sealed class UIIdentityOwnerCanvasCameraUpdater : Component
{
    /// <summary>The one on this object unless another is named.</summary>
    [Authored] Canvas? m_canvas;

    /// <inheritdoc cref="m_canvas"/>
    [Authored] UIIdentityOwner? m_uiIdentityOwner;

    public override void OnCreate()
    {
        if (m_canvas == null) m_canvas = Get<Canvas>();
        if (m_uiIdentityOwner == null) m_uiIdentityOwner = Get<UIIdentityOwner>();
        if (m_uiIdentityOwner != null)
        {
            m_uiIdentityOwner.OnShow += UpdateCamera;
            m_uiIdentityOwner.OnHide += UpdateCamera;
        }

        UpdateCamera();
    }

    public override void OnDestroy()
    {
        if (m_uiIdentityOwner == null) return;
        m_uiIdentityOwner.OnShow -= UpdateCamera;
        m_uiIdentityOwner.OnHide -= UpdateCamera;
    }

    void UpdateCamera()
    {
        if (m_canvas != null && m_canvas.Camera == null) m_canvas.Camera = CameraTag.MainCamera;
    }
}
