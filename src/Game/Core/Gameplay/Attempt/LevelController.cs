using Core.Economy;
using Core.Events;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// Runs one attempt at a level at a time: loads it, counts moves and toys, changes the stages, and ends it in a win, a loss,
/// a continue or a quit. There is one while the gameplay scene is open. Each concern has a file of its own.
/// </summary>
public sealed partial class LevelController : Component,
    IEventHandler<MovesPurchasedEvent>, IEventHandler<AddMovesFailedEvent>, IResourceApplier
{
    static bool s_menuEntryLoadQueued;

    [Authored] IntVariable? m_currentLevelVariable;

    /// <summary>The coins, used only while there is no economy service.</summary>
    [Authored] IntVariable? m_goldVariable;

    [Authored] IntVariable? m_winStreakVariable;
    [Authored] IntVariable? m_consecutiveWinVariable;
    [Authored] IntVariable? m_remainingMovesVariable;
    [Authored] LevelRewardConfig? m_rewardConfig;

    readonly ILogger m_log = Log.GetLogger<LevelController>(null);

    Level? m_currentLevel;
    int m_levelNumber;

    /// <summary>The toys of the stage in play.</summary>
    List<Obstacle> m_obstacles = [];

    /// <summary>The toys of all stages, and those outside any stage.</summary>
    int m_totalObstacles;

    int m_completedObstacles;
    bool m_success;

    /// <summary>Lost or given up.</summary>
    bool m_fail;

    /// <summary>The moves are spent, the world stands still, and the player is offered more.</summary>
    bool m_failPending;

    Camera? m_camera;

    static LevelController() => FreshStart.Add(static () =>
    {
        Instance = null;
        SessionId = null;
        lastLevelState = LastPlayedLevelState.Unknown;
        s_menuEntryLoadQueued = false;
        s_defaultGravity = null;
    });

    /// <summary>The controller of the open gameplay scene.</summary>
    public static LevelController? Instance { get; private set; }

    /// <summary>Identifies the running attempt; null between attempts. Async code compares it after each wait.</summary>
    public static string? SessionId
    {
        get => CurrentAttempt.Id;
        private set => CurrentAttempt.Id = value;
    }

    public static LastPlayedLevelState lastLevelState { get; private set; } = LastPlayedLevelState.Unknown;

    /// <summary>The next gameplay scene to open loads the player's level at once.</summary>
    public static void QueueMenuEntryLoad() => s_menuEntryLoadQueued = true;

    /// <summary>Ads shown in a level are reported with its attempt.</summary>
    public static void BindAdGameGuid() => AppLovinMaxService.GameGuidProvider = static () => SessionId;

    public override void OnCreate()
    {
        m_log.Log("Created");
        Instance = this;
        Service.EventManager.AddListener<MovesPurchasedEvent>(this);
        Service.EventManager.AddListener<AddMovesFailedEvent>(this);
        if (EconomyService.HasInstance) EconomyService.Instance.RegisterApplier(GameResourceType.Moves, this);
        if (!s_menuEntryLoadQueued) return;
        s_menuEntryLoadQueued = false;
        LoadLevelAsync(Math.Max(1, Level)).Forget();
    }

    /// <summary>Entered from the menu, the level is loaded already; opened alone, the scene may want one.</summary>
    public override void OnStart()
    {
        int scenes = Scenes.All.Count;
        string names = string.Join(' ', Scenes.All.Select(static scene => scene.Name));
        m_log.Log(
            $"Start: sceneCount={scenes} [{names}], Level={Level}, LoadLevelOnEnable={LoadLevelOnEnable}, TestLevel={TestLevel}");
        if (scenes >= 2)
        {
            if (m_currentLevel != null) return;
            m_log.Log($"Start: came FROM MENU -> LoadLevelAsync(Level={Level})");
            LoadLevelAsync(Level).Forget();
            return;
        }

        m_log.Log("Start: DIRECT playtest of Gameplay scene");
        if (LoadLevelOnEnable) LoadLevelAsync(TestLevel >= 1 ? TestLevel : Math.Max(1, Level)).Forget();
    }

    public override void OnUpdate()
    {
        TickAttemptClock();
        RestartOnKey();
        FollowWindow();
    }

    public override void OnPause(bool isPaused) => CountBackgroundTime(isPaused);

    public override void OnPhysicsStep() => WatchObstacles();

    public override void OnDestroy()
    {
        m_loadNumber++;
        SessionId = null;
        CancelStageTransition();
        if (EconomyService.HasInstance) EconomyService.Instance.UnregisterApplier(GameResourceType.Moves, this);
        Service.EventManager.RemoveListener<MovesPurchasedEvent>(this);
        Service.EventManager.RemoveListener<AddMovesFailedEvent>(this);
    }
}
