using Engine.Drawing;
using Engine.Objects;

namespace Foundation.Cameras;

/// <summary>Chooses once what a camera does with the picture that is there already.</summary>
public sealed class CameraClearModeInitializer : Component
{
    [Authored] Camera? m_camera;
    [Authored] ClearFlags m_clearFlags = ClearFlags.Nothing;

    public override void OnCreate()
    {
        if (m_camera != null) m_camera.ClearFlags = m_clearFlags;
    }
}
