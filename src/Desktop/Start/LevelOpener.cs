using System.Collections;
using System.Globalization;
using Core;
using Core.Gameplay;
using Core.UI;
using Engine.Loop;
using Engine.Objects;
using Foundation;

namespace Desktop.Start;

/// <summary>
/// Skips the splash and the menu, and opens a level that a developer chose by setting the player's level to it.
/// </summary>
static class LevelOpener
{
    /// <summary>The level is built and visible.</summary>
    public static bool IsOpen => LevelController.Instance != null && LevelController.Instance.State != AttemptState.None;

    public static bool IsPlayable =>
        IsOpen && LevelController.Instance!.State == AttemptState.Playing && !Scenes.IsLoaded(Splash.SceneName);

    /// <summary>Opens the level as soon as the services are ready.</summary>
    /// <param name="name">"12" or "test_toys/1".</param>
    public static void Open(string name)
    {
        int slash = name.LastIndexOf('/');
        if (!int.TryParse(name.AsSpan(slash + 1), NumberStyles.None, CultureInfo.InvariantCulture, out int level))
            throw new StartException($"\"{name}\" is not a level such as 12 or test_toys/1.");
        string? collection = slash > 0 ? name[..slash] : null;
        if (level < 1 || (collection != null && level > LevelLoaderService.Count(collection)))
            throw new StartException($"There is no level {name}.");
        Routines.Start(Steps(collection, level));
    }

    static IEnumerator Steps(string? collection, int level)
    {
        while (!Service.IsInitialized) yield return null;
        LevelCollectionService.Collection = collection;
        PlayerLevel.Value = level;
        ObstacleTutorialController.IsMuted = true;
        Splash.ApplyRunSettings();
        yield return Scenes.Load(UIController.SceneName, SceneLoadMode.Alone);
        if (UIController.Instance == null) yield break;

        // The hub starts the first level by itself.
        if (level != 1) UIController.Instance.StartLevel(isFromLevel: false, showLoadingScreen: false);
        while (!IsOpen) yield return null;
        Splash.AnnounceStart();
    }
}
