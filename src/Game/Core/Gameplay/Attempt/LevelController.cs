using System.Numerics;
using Core.Economy;
using Core.Events;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Input;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// The level in play, as the rest of the game sees it while the gameplay scene is open, and what a designer tunes for all levels.
/// What happens next is up to the <see cref="AttemptRunner"/>.
/// </summary>
public sealed class LevelController : Component,
    IEventHandler<MovesPurchasedEvent>, IEventHandler<AddMovesFailedEvent>, IResourceApplier
{
    static bool s_menuEntryLoadQueued;

    [Authored] IntVariable? m_goldVariable;
    [Authored] IntVariable? m_remainingMovesVariable;
    [Authored] LevelRewardConfig? m_rewardConfig;
    [Authored] PhysicsMaterial? m_tableMaterial;
    [Authored] PhysicsMaterial? m_lighterTableMaterial;

    /// <summary>The node below which levels are built.</summary>
    [Authored] public SceneObject LevelSpawnPos { get; set; } = null!;

    /// <summary>Fallback levels, played in turn when no level document can be built.</summary>
    [Authored] public List<SceneObject> LevelPrefabs { get; set; } = [];

    [Authored] public EntityDatabase? EntityDatabase { get; set; }

    /// <summary>Load a level at once when the scene is opened without the menu.</summary>
    [Authored] public bool LoadLevelOnEnable { get; set; }

    /// <summary>The level to load then; below 1 the player's own.</summary>
    [Authored] public int TestLevel { get; set; }

    /// <summary>Lift toys out of table tops that they sank into.</summary>
    [Authored] public bool TableRescueEnabled { get; set; } = true;

    /// <summary>Toys below this height are gone. Water and sand replace it while they are there.</summary>
    [Authored] public float KillY { get; set; }

    /// <summary>A toy that moves slower, in units a second, is at rest.</summary>
    [Authored] public float SettleLinearThreshold { get; set; } = 0.1f;

    /// <summary>A toy that turns slower, in radians a second, is at rest.</summary>
    [Authored] public float SettleAngularThreshold { get; set; } = 0.2f;

    /// <summary>Seconds after the last move before the first check for rest.</summary>
    [Authored] public float MinSettleDelay { get; set; } = 0.5f;

    /// <summary>Seconds for which the world must stay at rest.</summary>
    [Authored] public float SettleHoldTime { get; set; } = 0.5f;

    /// <summary>Timeout of the wait for rest, in seconds.</summary>
    [Authored] public float MaxSettleTime { get; set; } = 2;

    /// <summary>When no toy was cleared or fell for so many seconds, none will, even if some still tremble.</summary>
    [Authored] public float MaxQuietTime { get; set; } = 5;

    /// <summary>Seconds from the win to its screen.</summary>
    [Authored] public float SuccessUiDelay { get; set; } = 0.75f;

    /// <summary>Impacts at this speed or more get full sound and vibration.</summary>
    [Authored] public float FeedbackMaxSpeed { get; set; } = 20;

    /// <summary>Slower impacts get no sound or vibration.</summary>
    [Authored] public float FeedbackMinSpeed { get; set; } = 2;

    /// <summary>Feedback strength at <see cref="FeedbackMinSpeed"/>.</summary>
    [Authored] public float FeedbackMinStrength { get; set; } = 0.2f;

    /// <summary>Up to this distance from the camera, feedback has full strength.</summary>
    [Authored] public float FeedbackMinDist { get; set; } = 50;

    /// <summary>From this distance on, feedback is at its weakest.</summary>
    [Authored] public float FeedbackMaxDist { get; set; } = 70;

    /// <summary>Upward speed that a toy keeps at most after a contact.</summary>
    [Authored] public float ObstacleMaxYSpeed { get; set; } = 5;

    [Authored] public float ObstacleImpactMaxLinearSpeed { get; set; } = 25;

    /// <summary>In radians a second.</summary>
    [Authored] public float ObstacleImpactMaxAngularSpeed { get; set; } = 10;

    /// <summary>A ball's first hit on a toy in the air clears it.</summary>
    [Authored] public bool BreakObstaclesOnMidairFirstHit { get; set; } = true;

    /// <summary>Seconds without touching anything before a toy is in the air.</summary>
    [Authored] public float MidairMinAirborneTime { get; set; } = 0.25f;

    LevelCamera m_view = null!;
    AttemptRunner m_attempt = null!;

    static LevelController() => FreshStart.Add(static () =>
    {
        Instance = null;
        CurrentAttempt.Id = null;
        lastLevelState = LastPlayedLevelState.Unknown;
        s_menuEntryLoadQueued = false;
    });

    /// <inheritdoc cref="AttemptRunner.StageCleared"/>
    public event Action<int>? StageCleared
    {
        add => m_attempt.StageCleared += value;
        remove => m_attempt.StageCleared -= value;
    }

    /// <inheritdoc cref="StageTransition.StageChanged"/>
    public event Action<int, int>? StageChanged
    {
        add => m_attempt.Transition.StageChanged += value;
        remove => m_attempt.Transition.StageChanged -= value;
    }

    /// <inheritdoc cref="StagePreview.StagePreviewed"/>
    public event Action<int, int>? StagePreviewed
    {
        add => m_attempt.Preview.StagePreviewed += value;
        remove => m_attempt.Preview.StagePreviewed -= value;
    }

    /// <summary>The controller of the open gameplay scene.</summary>
    public static LevelController? Instance { get; private set; }

    /// <summary>Identifies the running attempt; null between attempts. Async code compares it after each wait.</summary>
    public static string? SessionId => CurrentAttempt.Id;

    public static LastPlayedLevelState lastLevelState { get; internal set; } = LastPlayedLevelState.Unknown;

    public AttemptState State => m_attempt.State;

    /// <summary>The level is won and its scene is still loaded.</summary>
    public bool IsCelebrating => State == AttemptState.Won && Scenes.IsLoaded(GameplayCameraSwitch.SceneName);

    /// <summary>The player's level.</summary>
    public int Level
    {
        get => PlayerLevel.Value;
        set => PlayerLevel.Value = value;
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
    public Level? CurrentLevel => m_attempt.CurrentLevel;

    /// <summary>The number that it is played as.</summary>
    public int LevelNumber => m_attempt.LevelNumber;

    public LevelDifficulty CurrentDifficulty => CurrentLevel != null ? CurrentLevel.Difficulty : LevelDifficulty.Normal;

    public int StageCount => CurrentLevel != null ? CurrentLevel.StageCount : 1;

    /// <summary>Counted from 1.</summary>
    public int CurrentStage => m_attempt.Stages.Index + 1;

    public bool HasNextStage => m_attempt.Stages.HasNext;

    public bool CurrentStageCleared => CurrentStageObstaclesLeft == 0;

    public int CurrentStageObstaclesLeft => m_attempt.Stages.CurrentObstaclesLeft;

    public int LevelObstaclesLeft => m_attempt.Stages.ObstaclesLeft;

    public SceneObject? CurrentStageRoot => m_attempt.Stages.CurrentRoot;

    public MultiStageSettings StageSettings => m_attempt.Stages.Settings;

    public bool IsStageTransitionRunning => m_attempt.Transition.IsRunning;

    public bool IsStagePreviewRunning => m_attempt.Preview.IsRunning;

    public Camera? GameplayCamera => m_view.Camera;

    /// <summary>The level that was won last.</summary>
    public int CompletedLevel => m_attempt.Outcome.LastWin?.Level ?? 0;

    /// <summary>The coins that the last win was worth.</summary>
    public int LastReward => m_attempt.Outcome.LastWin?.Coins ?? 0;

    /// <summary>The coins for the last win so far, with what ads added.</summary>
    public int RewardGrantedThisWin => m_attempt.Outcome.RewardGranted;

    /// <summary>The attempt that was won last.</summary>
    public string? LastGameGuid => m_attempt.Outcome.LastWin?.AttemptId;

    /// <summary>How often the player paid coins to continue.</summary>
    public int AddMovesUsedThisAttempt => m_attempt.Reports.PlayOn.AddMovesUsedThisAttempt;

    public bool InfiniteMovesPending => m_attempt.InfiniteMoves.IsPending;

    public bool InfiniteMovesPaused => m_attempt.InfiniteMoves.IsPaused;

    public double InfiniteMovesEndTime => m_attempt.InfiniteMoves.EndTime;

    public bool InfiniteMovesActive => m_attempt.HasInfiniteMoves;

    public float InfiniteMovesRemaining01 => m_attempt.InfiniteMoves.Remaining01;

    /// <summary>Free shots wait meanwhile, and go on with the next one.</summary>
    static bool IsPlayerAway => !App.HasFocus || UIController.Instance != null && UIController.Instance.IsAnyBlockingUIShown;

    internal LevelRewardConfig? RewardConfig => m_rewardConfig;

    /// <summary>Where the level came from.</summary>
    internal LevelOrigin Origin => m_attempt.Origin;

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
        m_attempt = new AttemptRunner(this, m_view);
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
        m_attempt.Reports.Clock.TickAttemptClock();
        if (IsPlayerAway) PauseInfiniteMoves();
        RestartOnKey();
        if (CurrentLevel != null && State != AttemptState.None)
            m_view.FollowWindow(CurrentStageRoot!, isMoving: IsStagePreviewRunning || IsStageTransitionRunning);
    }

    public override void OnPause(bool isPaused) => m_attempt.Reports.Clock.CountBackgroundTime(isPaused);

    /// <summary>Helps toys that are stuck in a table, and takes away those that left the board.</summary>
    public override void OnPhysicsStep()
    {
        if (CurrentLevel == null || m_attempt.IsDecided) return;
        double rescueTime = TableRescueEnabled ? Time.PhysicsNow : double.MinValue;
        var obstacles = m_attempt.Stages.Obstacles;
        for (int i = 0; i < obstacles.Count && !m_attempt.IsDecided; i++)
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

    public override void OnDestroy()
    {
        m_attempt.Close();
        EconomyService.Instance.UnregisterApplier(GameResourceType.Moves, this);
        Service.EventManager.RemoveListener<MovesPurchasedEvent>(this);
        Service.EventManager.RemoveListener<AddMovesFailedEvent>(this);
    }

    /// <inheritdoc cref="AttemptRunner.LoadAsync"/>
    public Promise LoadLevelAsync(int level, Action? onReadyToReveal = null) => m_attempt.LoadAsync(level, onReadyToReveal);

    /// <inheritdoc cref="AttemptRunner.NotifyMoveUsed"/>
    public void NotifyMoveUsed(bool freeShot) => m_attempt.NotifyMoveUsed(freeShot);

    /// <inheritdoc cref="AttemptRunner.NotifyGroundHit"/>
    public void NotifyGroundHit(Obstacle? obstacle) => m_attempt.NotifyGroundHit(obstacle);

    /// <inheritdoc cref="AttemptRunner.OpenStage"/>
    internal void OpenStage() => m_attempt.OpenStage();

    /// <summary>The player has confirmed leaving the level.</summary>
    public void NotifyLevelQuit() => m_attempt.Lose(EndCause.GivenUp);

    /// <inheritdoc cref="AttemptRunner.Freeze"/>
    public void FreezeAfterQuit() => m_attempt.Freeze();

    /// <inheritdoc cref="AttemptRunner.StopLevel"/>
    public void StopLevel() => m_attempt.StopLevel();

    /// <inheritdoc cref="AttemptRunner.AbandonForReset"/>
    public void AbandonForReset() => m_attempt.AbandonForReset();

    public void DebugForceSuccess() => m_attempt.ForceSuccess();

    public void DebugForceFail() => m_attempt.ForceFail();

    public void DebugRestartLevel() => LoadLevelAsync(LevelNumber).Forget();

    /// <summary>Pays the last reward once more, for an ad.</summary>
    public void GiveDoubleReward() => m_attempt.Outcome.GiveForAd(LastReward, "2x_level_reward");

    /// <summary>Pays the last reward twice more, for an ad.</summary>
    public void GiveTripleReward() => m_attempt.Outcome.GiveForAd(2 * LastReward, "3x_level_reward");

    /// <inheritdoc cref="LevelStages.IsOnOtherStage"/>
    public bool IsOnOtherStage(SceneObject obstacle, SceneObject other) => m_attempt.Stages.IsOnOtherStage(obstacle, other);

    public void GrantInfiniteMoves(float seconds) => m_attempt.InfiniteMoves.Grant(seconds);

    public void ClearInfiniteMoves() => m_attempt.InfiniteMoves.Clear();

    public void PauseInfiniteMoves() => m_attempt.InfiniteMoves.Pause();

    public void ResumeInfiniteMoves() => m_attempt.InfiniteMoves.Resume();

    public void NotifyPlayOnImpression(in PlayOnOffer offer) => m_attempt.Reports.PlayOn.NotifyPlayOnImpression(offer);

    public void NotifyPlayOnClick(PlayOnDecision decision, bool? hadEnoughCoins = null) =>
        m_attempt.Reports.PlayOn.NotifyPlayOnClick(decision, hadEnoughCoins);

    internal void ApplyTableFriction(Level level) => LighterGameplay.Apply(level, m_tableMaterial, ref m_lighterTableMaterial);

    void IEventHandler<MovesPurchasedEvent>.OnEventReceived(ref MovesPurchasedEvent evt) => m_attempt.Continue(evt);

    void IEventHandler<AddMovesFailedEvent>.OnEventReceived(ref AddMovesFailedEvent evt) => m_attempt.Lose(EndCause.Lost);

    /// <summary>Applies all grants of moves, as long as an attempt is running.</summary>
    ApplyResult IResourceApplier.Apply(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        bool isOpen = CurrentLevel != null && !m_attempt.IsDecided;
        if (type != GameResourceType.Moves || delta < 1 || !isOpen) return ApplyResult.None("unregistered");
        int moves = (int)Math.Min(delta, int.MaxValue);
        MovesRemaining = int.CreateSaturating((long)MovesRemaining + moves);
        m_attempt.Reports.PlayOn.RecordAppliedMovesGrant(moves, transaction);
        return ApplyResult.Full(delta);
    }

    /// <summary>Without a menu there is no other way to play the level again.</summary>
    void RestartOnKey()
    {
        if (UIController.Instance == null && CurrentLevel != null && PlayerInput.WasPressed(Key.Y)) DebugRestartLevel();
    }
}
