using Engine.Drawing;
using Engine.UI;

namespace Core.UI;

/// <summary>Attaches a canvas to the menu's camera while that is enabled, and makes it an overlay during a level.</summary>
public sealed class CanvasModeHandler : Component
{
    const string MainSceneLayer = "MainScene";

    static readonly List<CanvasModeHandler> s_active = [];

    Canvas? m_canvas;
    int m_mainSceneLayer;

    /// <summary>Applies the mode at once, for a camera switch that can't wait until the next frame.</summary>
    public static void ForceApplyAll()
    {
        foreach (var handler in s_active) handler.Apply();
    }

    public override void OnCreate()
    {
        m_canvas = Get<Canvas>();
        m_mainSceneLayer = Layers.Find(MainSceneLayer);
    }

    public override void OnEnable()
    {
        s_active.Add(this);
        Apply();
    }

    public override void OnUpdate() => Apply();

    public override void OnDisable() => s_active.Remove(this);

    public void Apply()
    {
        if (m_canvas != null) m_canvas.Camera = FindMainSceneCamera();
    }

    Camera? FindMainSceneCamera()
    {
        foreach (var camera in Camera.All)
        {
            if (camera.Owner.Layer == m_mainSceneLayer) return camera;
        }

        return null;
    }
}
