using System.Collections;
using Core.Gameplay;
using Engine.Loop;
using Engine.Objects;
using Foundation;
using Foundation.Promises.Extensions;

namespace Desktop.Start;

/// <summary>Opens the gameplay scene alone, with a level of a developer's choice.</summary>
static class LevelOpener
{
    const string SceneName = "Gameplay";

    /// <summary>The level comes as soon as the services can count it.</summary>
    public static void Open(int level) => Routines.Start(Steps(level));

    static IEnumerator Steps(int level)
    {
        while (!Service.IsInitialized) yield return null;
        yield return Scenes.Load(SceneName, SceneLoadMode.Alone);
        if (LevelController.Instance != null) LevelController.Instance.LoadLevelAsync(level).Forget();
    }
}
