using System.Numerics;
using Core.Economy;
using Core.Events;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using DorvoBrumo.Ads;
using Engine.Dynamics;
using Engine.Input;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// The level in play, as the rest of the game sees it while the gameplay scene is open. What happens next is up to the
/// <see cref="AttemptRunner"/>.
/// </summary>
public sealed class LevelController : LevelInPlay,
    IEventHandler<MovesPurchasedEvent>, IEventHandler<AddMovesFailedEvent>, IResourceApplier
{
    /// <summary>No toy gets so far from the middle of its stage, whether it flies, hangs or waits.</summary>
    const float Unreachable = 500;

    static bool s_menuEntryLoadQueued;

    [Authored] IntVariable? m_goldVariable;
    [Authored] LevelRewardConfig? m_rewardConfig;
    [Authored] PhysicsMaterial? m_tableMaterial;
    [Authored] PhysicsMaterial? m_lighterTableMaterial;

    /// <summary>Fallback levels, played in turn when no level document can be built.</summary>
    [Authored] public List<SceneObject> LevelPrefabs { get; set; } = [];

    [Authored] public EntityDatabase? EntityDatabase { get; set; }

    /// <summary>Load a level at once when the scene is opened without the menu.</summary>
    [Authored] public bool LoadLevelOnEnable { get; set; }

    /// <summary>The level to load then; below 1 the player's own.</summary>
    [Authored] public int TestLevel { get; set; }

    /// <summary>Lift toys out of table tops that they sank into.</summary>
    [Authored] public bool TableRescueEnabled { get; set; } = true;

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

    /// <summary>Seconds from the win to its screen.</summary>
    [Authored] public float SuccessUiDelay { get; set; } = 0.75f;

    AttemptRunner m_attempt = null!;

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
    public static LevelController? Instance => Current as LevelController;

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

    /// <summary>The number that it is played as.</summary>
    public int LevelNumber => m_attempt.LevelNumber;

    public LevelDifficulty CurrentDifficulty => CurrentLevel != null ? CurrentLevel.Difficulty : LevelDifficulty.Normal;

    public int StageCount => CurrentLevel != null ? CurrentLevel.StageCount : 1;

    /// <summary>Counted from 1.</summary>
    public int CurrentStage => Stages.Index + 1;

    public bool HasNextStage => Stages.HasNext;

    public bool CurrentStageCleared => CurrentStageObstaclesLeft == 0;

    public int CurrentStageObstaclesLeft => Stages.CurrentObstaclesLeft;

    public int LevelObstaclesLeft => Stages.ObstaclesLeft;

    public MultiStageSettings StageSettings => Stages.Settings;

    public bool IsStageTransitionRunning => m_attempt.Transition.IsRunning;

    public bool IsStagePreviewRunning => m_attempt.Preview.IsRunning;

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

    public bool InfiniteMovesPending => InfiniteMoves.IsPending;

    public bool InfiniteMovesPaused => InfiniteMoves.IsPaused;

    public double InfiniteMovesEndTime => InfiniteMoves.EndTime;

    public bool InfiniteMovesActive => m_attempt.HasInfiniteMoves;

    public float InfiniteMovesRemaining01 => InfiniteMoves.Remaining01;

    public override bool IsInputLocked => TutorialController.Instance != null && TutorialController.Instance.IsInputLocked;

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

    public static void GrantBonusMoves(int moves, string sourceId, PaymentMethod payment)
    {
        if (moves <= 0) return;
        var transaction = EconomyTransaction.For("add_moves", payment).WithSourceId(sourceId);
        EconomyService.Instance.Grant(GameResourceType.Moves, moves, transaction);
    }

    public override void OnCreate()
    {
        Log.Message("[LevelController] Created");
        base.OnCreate();
        m_attempt = new AttemptRunner(this);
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
        if (CurrentLevel == null || State == AttemptState.None) return;
        if (View.FollowWindow(CurrentStageRoot!, isMoving: IsStagePreviewRunning || IsStageTransitionRunning))
            m_attempt.Preview.ParkNextStageAsync(CurrentLevel).Forget();
    }

    public override void OnFocus(bool hasFocus) => m_attempt.Reports.Clock.OnFocus(hasFocus);

    /// <summary>An attempt that the program leaves open costs its life at the next start, but is over now.</summary>
    public override void OnQuit() => m_attempt.Reports.SendLevelEnd(LevelEndReason.Quit);

    /// <summary>Helps toys that are stuck in a table, and takes away those that left the board.</summary>
    public override void OnPhysicsStep()
    {
        if (CurrentLevel == null || m_attempt.IsDecided) return;
        double rescueTime = TableRescueEnabled ? Time.PhysicsNow : double.MinValue;
        var obstacles = Stages.Obstacles;
        for (int i = 0; i < obstacles.Count && !m_attempt.IsDecided; i++)
        {
            var obstacle = obstacles[i];
            if (obstacle == null || obstacle.Completed) continue;
            if (rescueTime >= obstacle.TableCheckAt) obstacle.CheckStuckInTable();
            CullLost(obstacle);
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
    public override void NotifyMoveUsed(bool freeShot) => m_attempt.NotifyMoveUsed(freeShot);

    /// <inheritdoc cref="AttemptRunner.NotifyGroundHit"/>
    public override void NotifyGroundHit(Obstacle obstacle) => m_attempt.NotifyGroundHit(obstacle);

    public override void NotifyTapMissed()
    {
        if (UIController.Instance != null) UIController.Instance.ShowWarningText(Loc.Get("gameplay.tap_items_on_table"));
    }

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

    public void GrantInfiniteMoves(float seconds) => InfiniteMoves.Grant(seconds);

    public void ClearInfiniteMoves() => InfiniteMoves.Clear();

    public void PauseInfiniteMoves() => InfiniteMoves.Pause();

    public void ResumeInfiniteMoves() => InfiniteMoves.Resume();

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

    /// <summary>Takes a toy away that nobody could clear any more. A place that is no number is out of reach, too.</summary>
    void CullLost(Obstacle obstacle)
    {
        var place = obstacle.Owner.Position;
        if (place.Y < KillY)
            Log.Message($"[LevelController] Culled '{obstacle.Owner.Name}' below KillY (y={place.Y:F1} < {KillY:F1}): "
                + "it left the board without a floor or water contact.");
        else if (!(Vector3.Distance(place, CurrentStageRoot!.Position) < Unreachable))
            Log.Warning($"[LevelController] Culled '{obstacle.Owner.Name}' at {place}: the physics has lost it.");
        else return;
        obstacle.FallOff();
    }

    /// <summary>Without a menu there is no other way to play the level again.</summary>
    void RestartOnKey()
    {
        if (UIController.Instance == null && CurrentLevel != null && PlayerInput.WasPressed(Key.Y)) DebugRestartLevel();
    }
}
