/*
 * Copies the authored clear flags to the authored camera on creation, and does nothing if no
 * camera is set.
 */
using Engine.Drawing;

namespace Foundation.Cameras;

/// <summary>Sets a camera's clear mode once.</summary>
public sealed class CameraClearModeInitializer : Component
{
    [Authored] Camera? m_camera;
    [Authored] ClearFlags m_clearFlags = ClearFlags.Nothing;

    public override void OnCreate()
    {
        if (m_camera != null) m_camera.ClearFlags = m_clearFlags;
    }
}
