using System.Collections;
using System.Globalization;
using Core.Gameplay;
using Engine.Loop;
using Engine.Objects;
using Foundation;
using Foundation.Promises.Extensions;

namespace Desktop.Start;

/// <summary>Opens the gameplay scene alone, with a level that a developer chose. After a win the next one follows.</summary>
static class LevelOpener
{
    const string SceneName = "Gameplay";

    /// <summary>To enjoy the win.</summary>
    const float SecondsAfterWin = 2;

    /// <summary>The level stands and is seen.</summary>
    public static bool IsOpen => LevelController.Instance != null && LevelController.Instance.State != AttemptState.None;

    /// <summary>The level comes as soon as the services can count it.</summary>
    /// <param name="name">"12" or "test_toys/1".</param>
    public static void Open(string name)
    {
        int slash = name.LastIndexOf('/');
        if (!int.TryParse(name.AsSpan(slash + 1), NumberStyles.None, CultureInfo.InvariantCulture, out int level))
            throw new StartException($"\"{name}\" is not a level such as 12 or test_toys/1.");
        Routines.Start(Steps(slash > 0 ? name[..slash] : null, level));
    }

    static IEnumerator Steps(string? collection, int level)
    {
        while (!Service.IsInitialized) yield return null;
        yield return Scenes.Load(SceneName, SceneLoadMode.Alone);
        LevelCollectionService.Collection = collection;
        var controller = LevelController.Instance;
        if (controller == null) yield break;
        controller.LoadLevelAsync(level).Forget();
        float wonFor = 0;
        while (controller != null)
        {
            wonFor = controller.State == AttemptState.Won ? wonFor + Time.Delta : 0;
            if (wonFor >= SecondsAfterWin)
            {
                level = collection != null ? level % LevelLoaderService.Count(collection) + 1 : level + 1;
                controller.LoadLevelAsync(level).Forget();
                wonFor = 0;
            }

            yield return null;
        }
    }
}
