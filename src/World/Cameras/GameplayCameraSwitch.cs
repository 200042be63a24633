using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>While a level is open, the menu's cameras are off.</summary>
public static class GameplayCameraSwitch
{
    public const string SceneName = "Gameplay";

    static readonly List<SceneObject> s_menuCameras = [];

    /// <summary>Called once by the program's start.</summary>
    public static void Init()
    {
        s_menuCameras.Clear();
        Scenes.Loaded -= FollowLoad;
        Scenes.Loaded += FollowLoad;
        Scenes.Unloaded -= FollowUnload;
        Scenes.Unloaded += FollowUnload;
    }

    /// <summary>Called when the menu comes back, whether the level stays in memory or not.</summary>
    public static void RestoreMenuCameras()
    {
        foreach (var camera in s_menuCameras)
        {
            if (camera != null) camera.SetActive(true);
        }

        s_menuCameras.Clear();
    }

    static void FollowLoad(Scene scene, SceneLoadMode mode)
    {
        if (scene.Name != SceneName) return;
        foreach (var camera in Camera.All.ToArray())
        {
            if (camera.Owner.Scene == scene || camera.Owner.Tag != Camera.MainTag) continue;
            s_menuCameras.Add(camera.Owner);
            camera.Owner.SetActive(false);
        }
    }

    static void FollowUnload(Scene scene)
    {
        if (scene.Name == SceneName) RestoreMenuCameras();
    }
}
