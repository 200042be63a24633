using Core.Gameplay;
using Core.LiveOps;
using Foundation;
using Foundation.Audio;

namespace Driver;

/// <summary>The state of the player and the level.</summary>
static class GameTopics
{
    [Topic("player", "level, coins, lives")]
    static object? Player() => !Variable.IsInitialized ? null : new
    {
        Level = Variable.GetValue<int>("Int_CurrentLevel"),
        Coins = Variable.GetValue<int>("Int_Coin"),
        Lives = Variable.GetValue<int>("Int_LivesCount"),
    };

    [Topic("level", "name, state, moves, stage, stages, obstacles, obstaclesOfAllStages")]
    static object? Level()
    {
        var controller = LevelController.Instance;
        if (controller == null || controller.CurrentLevel == null) return null;
        return new
        {
            controller.CurrentLevel.Owner.Name,
            controller.State,
            Moves = controller.MovesRemaining,
            Stage = controller.CurrentStage,
            Stages = controller.StageCount,
            Obstacles = controller.CurrentStageObstaclesLeft,
            ObstaclesOfAllStages = controller.LevelObstaclesLeft,
        };
    }

    [Topic("saved", "all saved values, settings and variables by their keys", OnRequest = true)]
    static Dictionary<string, string?> Saved()
    {
        var keys = new List<string>();
        Config.GetKeys(keys);
        return keys.ToDictionary(key => key, key => Config.Get<string>(key));
    }

    [Topic("left", "the hours that each running event and offer has left, by its key", OnRequest = true)]
    static object Left() => Service.Services.OfType<ILiveOpsFeature>().Where(static feature => feature.HasActiveEvent)
        .ToDictionary(static feature => feature.FeatureKey, static feature => Math.Round(feature.RemainingMs / 3.6e6));

    [Topic("clock", "the date and time that the game lives by, to the minute", OnRequest = true)]
    static string Clock() => Engine.Loop.Time.UtcNow.ToString("yyyy-MM-ddTHH:mm");

    [Topic("sounds", "lost: how many were dropped because too many played", OnRequest = true)]
    static object Sounds() => new { Lost = SfxPlayer.Instance.LostSounds };

    [Topic("opened", "the addresses, texts and files that were handed to the system", OnRequest = true)]
    static List<string> Opened(Session session) => session.Device.Opened;

    [Topic("quitting", "whether the game was asked to end", OnRequest = true)]
    static bool Quitting() => Engine.Loop.App.QuitRequested;
}
