namespace Core.Gameplay;

/// <summary>Hides an object of the menu while a level is open.</summary>
public sealed class DisableOnGameplay : Component
{
    static readonly List<DisableOnGameplay> s_instances = [];

    /// <summary>Called when the menu comes back, whether the level stays in memory or not.</summary>
    public static void RestoreAll()
    {
        foreach (var instance in s_instances.ToArray())
        {
            if (instance != null) instance.Owner.SetActive(true);
        }
    }

    public override void OnCreate()
    {
        s_instances.Add(this);
        Scenes.Loaded += FollowLoad;
        Scenes.Unloaded += FollowUnload;
    }

    public override void OnDestroy()
    {
        s_instances.Remove(this);
        Scenes.Loaded -= FollowLoad;
        Scenes.Unloaded -= FollowUnload;
    }

    void FollowLoad(Scene scene, SceneLoadMode mode)
    {
        if (scene.Name == GameplayCameraSwitch.SceneName) Owner.SetActive(false);
    }

    void FollowUnload(Scene scene)
    {
        if (scene.Name == GameplayCameraSwitch.SceneName) Owner.SetActive(true);
    }
}
