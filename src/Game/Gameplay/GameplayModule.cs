using DorvoBrumo.Backend;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>What the levels need before the first of them is loaded.</summary>
static class GameplayModule
{
    /// <summary>Called once by the game's start.</summary>
    public static void Connect()
    {
        LevelController.BindAdGameGuid();
        GameplayCameraSwitch.Init();
        CameraShake.AutoAttach();
        Scenes.Loaded -= PrepareLevels;
        Scenes.Loaded += PrepareLevels;
    }

    /// <summary>Once the first scene and the services are there, picks the levels' source and computes the toys' colliders.</summary>
    static void PrepareLevels(Scene scene, SceneLoadMode mode)
    {
        Scenes.Loaded -= PrepareLevels;
        Service.WaitForInitialization(
            static () =>
            {
                RemoteLevels.Boot();
                Routines.Start(EntityDatabase.WarmUpOnLaunch());
            },
            typeof(BackendService));
    }
}
