using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Core.Gameplay;

/// <summary>Widens the camera's view until the tables of the stage fit.</summary>
public sealed partial class LevelController
{
    /// <summary>Learned from the camera at the first fit.</summary>
    [Authored] float m_baseFov = -1;

    void FitCameraFovToTables(Level? level) { }

    /// <summary>The space that the tables' tops take together; false if none is drawn.</summary>
    bool TryGetTableBounds(IReadOnlyList<Table> tables, out Bounds bounds, out int rendererCount)
    {
        bounds = default;
        rendererCount = 0;
        return false;
    }

    /// <summary>The narrowest view that shows the whole width.</summary>
    float ComputeFitFov(in Bounds bounds) => m_baseFov;

    void ApplyFov(float fieldOfView) { }

    /// <summary>Tells the cannon where the tables of the stage end on the screen.</summary>
    void ConfigureBottomDeadZone(Level? level) { }
}
