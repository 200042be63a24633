using System.Numerics;
using Core.Economy;
using Core.Events;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// Runs one attempt at a level at a time, while the gameplay scene is open. It decides what happens next; what it needs for that
/// stands in objects of their own: the stages, the camera, the reports.
/// </summary>
public sealed partial class LevelController : Component,
    IEventHandler<MovesPurchasedEvent>, IEventHandler<AddMovesFailedEvent>, IResourceApplier
{
    static bool s_menuEntryLoadQueued;

    readonly PhysicsHold m_physics = new();
    readonly InfiniteMoves m_infiniteMoves = new();
    readonly StageBodies m_bodies = new();

    LevelCamera m_view = null!;
    LevelBuilder m_builder = null!;
    SettleWatch m_settling = null!;
    LevelStages m_stages = null!;
    StageTransition m_transition = null!;
    StagePreview m_preview = null!;
    AttemptReports m_reports = null!;
    LevelWin? m_lastWin;

    static LevelController() => FreshStart.Add(static () =>
    {
        Instance = null;
        SessionId = null;
        lastLevelState = LastPlayedLevelState.Unknown;
        s_menuEntryLoadQueued = false;
    });

    /// <summary>The last toy of a stage has been cleared; carries the stage's number.</summary>
    public event Action<int>? StageCleared;

    /// <inheritdoc cref="StageTransition.StageChanged"/>
    public event Action<int, int>? StageChanged
    {
        add => m_transition.StageChanged += value;
        remove => m_transition.StageChanged -= value;
    }

    /// <inheritdoc cref="StagePreview.StagePreviewed"/>
    public event Action<int, int>? StagePreviewed
    {
        add => m_preview.StagePreviewed += value;
        remove => m_preview.StagePreviewed -= value;
    }

    /// <summary>The controller of the open gameplay scene.</summary>
    public static LevelController? Instance { get; private set; }

    /// <summary>Identifies the running attempt; null between attempts. Async code compares it after each wait.</summary>
    public static string? SessionId
    {
        get => CurrentAttempt.Id;
        private set => CurrentAttempt.Id = value;
    }

    public static LastPlayedLevelState lastLevelState { get; private set; } = LastPlayedLevelState.Unknown;

    public AttemptState State { get; private set; }

    /// <summary>The player's level.</summary>
    public int Level
    {
        get => m_currentLevelVariable != null ? m_currentLevelVariable.Value : 0;
        set { if (m_currentLevelVariable != null) m_currentLevelVariable.Value = value; }
    }

    public int Gold
    {
        get => m_goldVariable != null ? m_goldVariable.Value : 0;
        set { if (m_goldVariable != null) m_goldVariable.Value = value; }
    }

    /// <summary>Never below 0.</summary>
    public int MovesRemaining
    {
        get => m_remainingMovesVariable != null ? m_remainingMovesVariable.Value : 0;
        set { if (m_remainingMovesVariable != null) m_remainingMovesVariable.Value = Math.Max(value, 0); }
    }

    /// <summary>The level being built or played.</summary>
    public Level? CurrentLevel { get; private set; }

    /// <summary>The number that it is played as.</summary>
    public int LevelNumber { get; private set; }

    public LevelDifficulty CurrentDifficulty => CurrentLevel != null ? CurrentLevel.Difficulty : LevelDifficulty.Normal;

    public int StageCount => CurrentLevel != null ? CurrentLevel.StageCount : 1;

    /// <summary>Counted from 1.</summary>
    public int CurrentStage => m_stages.Index + 1;

    public bool HasNextStage => m_stages.HasNext;

    public bool CurrentStageCleared => CurrentStageObstaclesLeft == 0;

    public int CurrentStageObstaclesLeft => m_stages.CurrentObstaclesLeft;

    public int LevelObstaclesLeft => m_stages.ObstaclesLeft;

    public SceneObject? CurrentStageRoot => m_stages.CurrentRoot;

    public MultiStageSettings StageSettings => m_stages.Settings;

    public bool IsStageTransitionRunning => m_transition.IsRunning;

    public bool IsStagePreviewRunning => m_preview.IsRunning;

    public Camera? GameplayCamera => m_view.Camera;

    /// <summary>The level that was won last.</summary>
    public int CompletedLevel => m_lastWin?.Level ?? 0;

    /// <summary>The coins that the last win was worth.</summary>
    public int LastReward => m_lastWin?.Coins ?? 0;

    /// <summary>The coins for the last win so far, with what ads added.</summary>
    public int RewardGrantedThisWin { get; private set; }

    /// <summary>The attempt that was won last.</summary>
    public string? LastGameGuid => m_lastWin?.AttemptId;

    /// <summary>How often the player paid coins to continue.</summary>
    public int AddMovesUsedThisAttempt => m_reports.PlayOn.AddMovesUsedThisAttempt;

    public bool InfiniteMovesPending => m_infiniteMoves.IsPending;

    public bool InfiniteMovesPaused => m_infiniteMoves.IsPaused;

    public double InfiniteMovesEndTime => m_infiniteMoves.EndTime;

    public bool InfiniteMovesActive => !IsDecided && m_infiniteMoves.IsActive;

    public float InfiniteMovesRemaining01 => m_infiniteMoves.Remaining01;

    /// <summary>Where the level came from.</summary>
    internal LevelOrigin Origin => m_builder.Origin;

    bool IsDecided => State is AttemptState.Won or AttemptState.Lost;

    /// <summary>The next gameplay scene to open loads the player's level at once.</summary>
    public static void QueueMenuEntryLoad() => s_menuEntryLoadQueued = true;

    /// <summary>Ads shown in a level are reported with its attempt.</summary>
    public static void BindAdGameGuid() => AppLovinMaxService.GameGuidProvider = static () => SessionId;

    /// <summary>The root below which the toys in play are found.</summary>
    public static SceneObject? ObstacleScope(Level? level)
    {
        if (level == null) return null;
        return Instance != null && Instance.CurrentLevel == level ? Instance.CurrentStageRoot : level.Owner;
    }

    /// <inheritdoc cref="ImpactFeedback.StrengthOf"/>
    public static float ImpactStrength(float speed, Vector3 source) =>
        Instance != null ? ImpactFeedback.StrengthOf(Instance, speed, source) : 0;

    public static void GrantBonusMoves(int moves, string sourceId, PaymentMethod payment)
    {
        if (moves <= 0) return;
        var transaction = EconomyTransaction.For("add_moves", payment).WithSourceId(sourceId);
        EconomyService.Instance.Grant(GameResourceType.Moves, moves, transaction);
    }

    public override void OnCreate()
    {
        Log.Message("[LevelController] Created");
        m_view = Get<LevelCamera>()!;
        (m_settling, m_builder) = (new SettleWatch(this), new LevelBuilder(this));
        m_stages = new LevelStages(this, m_view, m_physics);
        m_transition = new StageTransition(this, m_stages, m_bodies, m_view);
        m_preview = new StagePreview(this, m_stages, m_bodies, m_view);
        m_reports = new AttemptReports(this, m_stages);
        Instance = this;
        Service.EventManager.AddListener<MovesPurchasedEvent>(this);
        Service.EventManager.AddListener<AddMovesFailedEvent>(this);
        EconomyService.Instance.RegisterApplier(GameResourceType.Moves, this);
        if (!s_menuEntryLoadQueued) return;
        s_menuEntryLoadQueued = false;
        LoadLevelAsync(Math.Max(1, Level)).Forget();
    }

    /// <summary>Entered from the menu, the level is loaded already; opened alone, the scene may want one.</summary>
    public override void OnStart()
    {
        int scenes = Scenes.All.Count;
        string names = string.Join(' ', Scenes.All.Select(static scene => scene.Name));
        Log.Message($"[LevelController] Start: sceneCount={scenes} [{names}], Level={Level}, "
            + $"LoadLevelOnEnable={LoadLevelOnEnable}, TestLevel={TestLevel}");
        if (scenes >= 2)
        {
            if (CurrentLevel != null) return;
            Log.Message($"[LevelController] Start: came FROM MENU -> LoadLevelAsync(Level={Level})");
            LoadLevelAsync(Level).Forget();
            return;
        }

        Log.Message("[LevelController] Start: DIRECT playtest of Gameplay scene");
        if (LoadLevelOnEnable) LoadLevelAsync(TestLevel >= 1 ? TestLevel : Math.Max(1, Level)).Forget();
    }

    public override void OnUpdate()
    {
        m_reports.Clock.TickAttemptClock();
        RestartOnKey();
        if (CurrentLevel != null && State != AttemptState.None)
            m_view.FollowWindow(CurrentStageRoot!, isMoving: IsStagePreviewRunning || IsStageTransitionRunning);
    }

    public override void OnPause(bool isPaused) => m_reports.Clock.CountBackgroundTime(isPaused);

    /// <summary>Helps toys that are stuck in a table, and takes away those that left the board.</summary>
    public override void OnPhysicsStep()
    {
        if (CurrentLevel == null || IsDecided) return;
        double rescueTime = TableRescueEnabled ? Time.PhysicsNow : double.MinValue;
        var obstacles = m_stages.Obstacles;
        for (int i = 0; i < obstacles.Count && !IsDecided; i++)
        {
            var obstacle = obstacles[i];
            if (obstacle == null || obstacle.Completed) continue;
            if (rescueTime >= obstacle.TableCheckAt) obstacle.CheckStuckInTable();
            float height = obstacle.Owner.Position.Y;
            if (!(height < KillY)) continue;
            Log.Message($"[LevelController] Culled '{obstacle.Owner.Name}' below KillY (y={height:F1} < {KillY:F1}): "
                + "it left the board without a floor or water contact.");
            obstacle.FallOff();
        }
    }

    /// <summary>The physics must run again, or the next level would stand still.</summary>
    public override void OnDestroy()
    {
        m_loadNumber++;
        SessionId = null;
        CancelStageTransition();
        m_physics.ResumePhysicsAfterFail();
        EconomyService.Instance.UnregisterApplier(GameResourceType.Moves, this);
        Service.EventManager.RemoveListener<MovesPurchasedEvent>(this);
        Service.EventManager.RemoveListener<AddMovesFailedEvent>(this);
    }

    /// <inheritdoc cref="LevelStages.IsOnOtherStage"/>
    public bool IsOnOtherStage(SceneObject obstacle, SceneObject other) => m_stages.IsOnOtherStage(obstacle, other);

    public void GrantInfiniteMoves(float seconds) => m_infiniteMoves.Grant(seconds);

    public void ClearInfiniteMoves() => m_infiniteMoves.Clear();

    public void PauseInfiniteMoves() => m_infiniteMoves.Pause();

    public void ResumeInfiniteMoves() => m_infiniteMoves.Resume();

    public void NotifyPlayOnImpression(in PlayOnOffer offer) => m_reports.PlayOn.NotifyPlayOnImpression(offer);

    public void NotifyPlayOnClick(PlayOnDecision decision, bool? hadEnoughCoins = null) =>
        m_reports.PlayOn.NotifyPlayOnClick(decision, hadEnoughCoins);

    /// <summary>Applies all grants of moves, as long as an attempt is running.</summary>
    ApplyResult IResourceApplier.Apply(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        bool isOpen = CurrentLevel != null && !IsDecided;
        if (type != GameResourceType.Moves || delta < 1 || !isOpen) return ApplyResult.None("unregistered");
        int moves = (int)Math.Min(delta, int.MaxValue);
        MovesRemaining = int.CreateSaturating((long)MovesRemaining + moves);
        m_reports.PlayOn.RecordAppliedMovesGrant(moves, transaction);
        return ApplyResult.Full(delta);
    }

    /// <summary>Without a menu there is no other way to play the level again.</summary>
    void RestartOnKey()
    {
        if (UIController.Instance == null && CurrentLevel != null && PlayerInput.WasPressed(Key.Y)) DebugRestartLevel();
    }
}
