using System.Numerics;
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Boosters;

/// <summary>
/// Knows which booster is armed or running, and pays for each at the moment its effect happens. The first instance outlives the
/// gameplay scene; a later one passes it the new scene's wand and destroys itself.
/// </summary>
public sealed class BoosterManager : Component, ICannonBoosters
{
    static BoosterManager? s_instance;

    /// <summary>In the order in which they warm up, and run before a level.</summary>
    [Authored] Booster[] m_catalog = [];

    [Authored] Color m_buttonActiveColor = new(46 / 255f, 204 / 255f, 64 / 255f);
    [Authored] SceneObject? m_fairyDustWand;
    [Authored] int m_warmUpFromLevel = 11;
    [Authored] bool m_warmUpFirstAttemptOnly = true;
    [Authored] int m_warmUpFrames = 3;
    [Authored] float m_warmUpStageDistance = 12;
    [Authored] float m_warmUpDriftPerFrame = 0.25f;

    readonly HashSet<string> m_freeUsedIds = [];
    readonly BoosterUses m_uses = new();

    Booster? m_activeInstant;
    bool m_instantCommitted;

    /// <summary>To be switched on once the cannon is ready.</summary>
    Booster? m_selected;

    /// <summary>The attempt in which the running sequence started.</summary>
    string? m_sequenceSid;

    /// <summary>The player takes something else along into the next level.</summary>
    public static event Action? PreLevelChanged
    {
        add => PreLevelChoice.Changed += value;
        remove => PreLevelChoice.Changed -= value;
    }

    /// <summary>Anything that the buttons show may have changed.</summary>
    public event Action? Changed;

    /// <summary>A booster was cancelled before it did anything.</summary>
    public event Action<Booster>? Cancelled;

    /// <summary>Null until the gameplay scene has been opened once.</summary>
    public static BoosterManager? Instance => s_instance;

    public static bool LevelWarmUpEnabled => Config.Get("booster_level_warmup_enabled", false);

    public IReadOnlyList<Booster> Catalog => m_catalog;

    public Color ButtonActiveColor => m_buttonActiveColor;

    public SceneObject? FairyDustWand => m_fairyDustWand;

    public bool WarmingUp { get; private set; }

    /// <summary>Fires in place of the next shot; a sequence waits for its use button instead.</summary>
    public Booster? Armed { get; private set; }

    public Booster? RunningSequence { get; private set; }

    public bool SequenceRunning => RunningSequence != null;

    public bool SequenceArmed => Armed != null && Armed.IsSequence;

    public bool SpawnsCannonFireVfx => Armed == null || Armed.SpawnsCannonFireVfx;

    public bool CanArm => Cannon != null && Cannon.CanShoot;

    /// <summary>The cannon is ready, and no instant booster is running that can no longer be cancelled.</summary>
    public bool IsOpenForBoosters => CanArm && (!EffectActive || EffectPendingCancellable);

    /// <summary>Free shots are waiting or running.</summary>
    public bool EffectActive => LevelController.Instance != null && LevelController.Instance.InfiniteMovesActive;

    public bool EffectPendingCancellable => IsCancellable(m_activeInstant);

    static BallController? Cannon => BallController.Instance;

    static int PlayerLevel => LevelController.Instance != null ? LevelController.Instance.Level : 0;

    public override void OnCreate()
    {
        if (s_instance != null)
        {
            s_instance.m_fairyDustWand = m_fairyDustWand;
            Owner.Destroy();
            return;
        }

        BallController.Boosters = s_instance = this;
        Scenes.KeepAcrossLoads(Owner);
        EconomyService.Instance.Changed += OnBalanceChanged;
    }

    public override void OnUpdate()
    {
        ReleaseAbandonedSequence();
        FollowInstant();
        TurnOnSelected();
    }

    public override void OnDestroy()
    {
        if (!ReferenceEquals(s_instance, this)) return;
        BallController.Boosters = s_instance = null;
        EconomyService.Instance.Changed -= OnBalanceChanged;
    }

    internal void NotifyChanged() => Listeners.Notify(Changed);

    void OnBalanceChanged(GameResourceType type) => Listeners.Notify(Changed);

    /// <summary>The player's tap: switches the booster on, in place of any other, or off again.</summary>
    public void Toggle(Booster? booster)
    {
        if (booster == null || booster.IsPreLevel) return;
        if (booster == Armed) Disarm();
        else if (IsCancellable(booster)) CancelActiveInstant();
        else if (booster != m_activeInstant && CanTurnOn(booster)) TurnOn(booster);
    }

    /// <summary>Switches the booster on unless it is. While the stages change, it waits for the next one.</summary>
    public void Select(Booster? booster)
    {
        m_selected = booster;
        TurnOnSelected();
    }

    void TurnOnSelected()
    {
        var booster = m_selected;
        if (booster == null || !IsOpenForBoosters) return;
        m_selected = null;
        if (booster != Armed && booster != m_activeInstant) Toggle(booster);
    }

    public void Disarm()
    {
        m_selected = null;
        var booster = Armed;
        if (booster == null) return;
        if (Cannon != null) booster.OnDeactivate(Cannon);
        Armed = null;
        Listeners.Notify(Changed);
        Listeners.Notify(Cancelled, booster);
    }

    bool CanTurnOn(Booster booster) => IsOpenForBoosters && HasUse(booster);

    void TurnOn(Booster booster)
    {
        CancelActiveInstant();
        Disarm();
        if (booster.IsInstant) (m_activeInstant, m_instantCommitted) = (booster, false);
        else Armed = booster;
        if (Cannon != null) booster.OnActivate(Cannon);
        m_uses.CountActivation(booster);
        Listeners.Notify(Changed);
    }

    public bool TryGetStraightAim(BallController cannon, Vector3 target, out Vector3 direction)
    {
        direction = default;
        return Armed != null && Armed.TryGetStraightAim(cannon, target, out direction);
    }

    /// <summary>Called by the cannon in the middle of a shot, which is why a failed payment no longer stops it.</summary>
    /// <returns>False if the cannon has to launch its own ball.</returns>
    public bool TryFireArmed(BallController cannon, Vector3 target)
    {
        var booster = Armed;
        if (booster == null || booster.IsSequence) return false;
        booster.Fire(cannon, target);
        SpendOne(booster);
        Armed = null;
        booster.OnFired(cannon);
        m_uses.CountUse(booster);
        Listeners.Notify(Changed);
        return true;
    }

    /// <summary>
    /// An instant booster waits for the next shot. Until then it can be cancelled; from then on it is paid, once.
    /// </summary>
    public bool IsCancellable(Booster? booster) =>
        booster != null && booster == m_activeInstant
        && LevelController.Instance != null && LevelController.Instance.InfiniteMovesPending;

    /// <summary>Pays for an effect that has begun, even if the attempt stops within the same frame.</summary>
    public void SettlePendingUse()
    {
        var level = LevelController.Instance;
        if (m_activeInstant == null || m_instantCommitted || level == null) return;
        // Only a shot sets the end time: an effect that a restart has cleared is not pending either, but never began.
        if (!(level.InfiniteMovesEndTime > 0)) return;
        m_instantCommitted = true;
        SpendOne(m_activeInstant);
        m_uses.CountUse(m_activeInstant);
    }

    void FollowInstant()
    {
        var booster = m_activeInstant;
        if (booster == null) return;
        SettlePendingUse();
        if (EffectActive) return;
        m_activeInstant = null;
        if (Cannon != null) booster.OnEffectEnded(Cannon);
        Listeners.Notify(Changed);
    }

    void CancelActiveInstant()
    {
        var booster = m_activeInstant;
        if (booster == null) return;
        m_activeInstant = null;
        if (Cannon != null) booster.OnDeactivate(Cannon);
        Listeners.Notify(Changed);
        Listeners.Notify(Cancelled, booster);
    }

    /// <summary>
    /// Blocks the cannon until the booster's show or the attempt ends. The show pays when it strikes, with
    /// <see cref="PayForSequence"/>. Completes when it is over, or at once if it is refused.
    /// </summary>
    public async Promise ActivateSequenceAsync(Booster? booster)
    {
        if (booster == null || !booster.IsSequence || SequenceRunning || !CanTurnOn(booster)) return;
        if (!booster.CanRunSequence(out string? warning))
        {
            ShowWarning(warning);
            return;
        }

        CancelActiveInstant();
        // The armed booster goes straight into its show, so it isn't reported as cancelled.
        if (booster == Armed) Armed = null;
        else Disarm();
        m_uses.CountActivation(booster);
        string? session = m_sequenceSid = LevelController.SessionId;
        RunningSequence = booster;
        Listeners.Notify(Changed);
        try
        {
            await booster.RunSequenceAsync(Cannon);
        }
        finally
        {
            // The next level may already run a show of its own, even with the same booster: only the attempt tells them apart.
            if (m_sequenceSid == session) RunningSequence = null;
            Listeners.Notify(Changed);
        }
    }

    internal static void ShowWarning(string? text)
    {
        if (!string.IsNullOrEmpty(text) && UIController.Instance != null) UIController.Instance.ShowWarningText(text);
    }

    /// <summary>Called by a running show that has something to strike. False if the use is gone.</summary>
    internal bool PayForSequence(Booster booster)
    {
        if (booster != RunningSequence || !SpendOne(booster)) return false;
        m_uses.CountUse(booster);
        return true;
    }

    void ReleaseAbandonedSequence()
    {
        if (!SequenceRunning || LevelController.SessionId == m_sequenceSid) return;
        RunningSequence = null;
        Listeners.Notify(Changed);
    }

    public static int OwnedCount(Booster? booster) =>
        booster != null ? int.CreateSaturating(EconomyService.Instance.GetBalance(booster.ResourceType)) : 0;

    /// <param name="transaction">Null for a grant from the options panel.</param>
    public static void Grant(Booster? booster, int amount, EconomyTransaction? transaction)
    {
        if (amount < 1 || booster == null) return;
        transaction ??= EconomyTransaction.For("admin_panel", PaymentMethod.Admin).WithGameGuid(null);
        var type = booster.ResourceType;
        EconomyService.Instance.Grant(type, amount, transaction.WithSourceId(ResourceNames.Of(type)));
    }

    public static void Add(Booster? booster, int amount) => Grant(booster, amount, null);

    public int Count(Booster? booster) => OwnedCount(booster);

    /// <summary>Once in each attempt at the level that unlocks it.</summary>
    public bool IsFree(Booster? booster) =>
        booster != null && !booster.IsPreLevel && booster.UnlockLevel >= 1 && booster.UnlockLevel == PlayerLevel
        && !m_freeUsedIds.Contains(booster.Id);

    public bool HasUse(Booster? booster) => IsFree(booster) || Count(booster) > 0;

    public void ResetFreeUses()
    {
        m_freeUsedIds.Clear();
        Listeners.Notify(Changed);
    }

    bool SpendOne(Booster booster)
    {
        if (IsFree(booster))
        {
            m_freeUsedIds.Add(booster.Id);
            Listeners.Notify(Changed);
            return true;
        }

        var type = booster.ResourceType;
        var transaction = EconomyTransaction.For("gameplay", PaymentMethod.Free).WithSourceId(ResourceNames.Of(type));
        return EconomyService.Instance.TrySpend(type, 1, transaction).Success;
    }

    public int ActivatedCount(int index) => m_uses.ActivatedCount(index);

    public int UsedCount(int index) => m_uses.UsedCount(index);

    public int UsedUnlimitedCount(int index) => m_uses.UsedUnlimitedCount(index);

    public void ResetAnalyticsCounters() => m_uses.Reset();

    public static bool IsPreLevelArmed(Booster? booster) => PreLevelChoice.Contains(booster);

    public static bool HasUnlimited(Booster? booster) => PreLevelChoice.HasUnlimited(booster);

    public static DateTime? UnlimitedEndTimeUtc(Booster? booster) =>
        booster != null && booster.IsPreLevel ? PreLevelUnlimitedApplier.EndTimeUtcForBooster(booster.ResourceType) : null;

    /// <inheritdoc cref="PreLevelChoice.Add"/>
    public static void SetPreLevelArmed(Booster? booster, bool on, bool free)
    {
        if (booster == null || !booster.IsPreLevel || on == IsPreLevelArmed(booster)) return;
        if (!on) PreLevelChoice.Remove(booster);
        else if (!PreLevelChoice.Add(booster, free)) return;
        else if (Instance != null) Instance.m_uses.CountActivation(booster);
        PreLevelChoice.NotifyChanged();
    }

    public static void AutoArmUnlimited(Booster? booster) => PreLevelChoice.AddUnlimited(booster);

    /// <inheritdoc cref="PreLevelChoice.DropExpired"/>
    public static void DropExpiredAutoArm(Booster? booster) => PreLevelChoice.DropExpired(booster);

    /// <summary>The popup was closed without playing.</summary>
    public static void ClearPreLevelArmed() => PreLevelChoice.Clear();

    /// <summary>For another save that takes this one's place, whose player has neither chosen nor used anything here.</summary>
    public static void ForgetPlayer()
    {
        PreLevelChoice.Clear();
        if (s_instance != null) s_instance.m_uses.Reset();
    }

    /// <summary>Play was pressed: unlimited time that runs out while the level loads still covers it.</summary>
    public static void LatchPreLevelStart() => PreLevelChoice.LatchStart();

    /// <inheritdoc cref="PreLevelChoice.PlanRuns"/>
    public List<PreLevelRun> PlanPreLevelRuns(int level) => PreLevelChoice.PlanRuns(m_catalog, level);

    public IReadOnlyList<Booster> UnlimitedPreLevelBoosters(int level) =>
        [.. PlanPreLevelRuns(level).Where(static run => run.Unlimited).Select(static run => run.Booster)];

    /// <summary>All are paid before the first one runs.</summary>
    /// <param name="levelStillOpen">Asked before each; false ends the series.</param>
    public async Promise RunPreLevelAsync(BallController? cannon, Func<bool>? levelStillOpen = null)
    {
        var runs = PlanPreLevelRuns(PlayerLevel);
        PreLevelChoice.Take();
        var committed = runs.FindAll(CommitPreLevel);
        PreLevelChoice.ReleaseStartLatch();
        if (runs.Count > 0) Listeners.Notify(Changed);
        foreach (var run in committed)
        {
            if (levelStillOpen?.Invoke() == false) return;
            await run.Booster.RunAtLevelStartAsync(cannon);
        }
    }

    bool CommitPreLevel(PreLevelRun run)
    {
        if (run.Unlimited)
        {
            m_uses.CountUnlimitedUse(run.Booster);
            return true;
        }

        if (!run.Free && !SpendOne(run.Booster)) return false;
        m_uses.CountUse(run.Booster);
        return true;
    }

    public bool ShouldWarmUp(int level, int attemptNumber) =>
        LevelWarmUpEnabled && m_warmUpFromLevel >= 1 && level >= m_warmUpFromLevel
        && (attemptNumber < 2 || !m_warmUpFirstAttemptOnly);

    public void PrewarmFor(int playerLevel)
    {
        if (!LevelWarmUpEnabled) return;
        foreach (var booster in m_catalog)
        {
            if (!booster.IsLockedAt(playerLevel)) booster.Prewarm();
        }
    }

    /// <inheritdoc cref="BoosterWarmUp"/>
    public async Promise WarmUpAsync(Camera? camera, Scene? scene)
    {
        if (camera == null || WarmingUp) return;
        WarmingUp = true;
        try
        {
            var warmUp = new BoosterWarmUp(m_catalog, Math.Max(m_warmUpFrames, 1), m_warmUpStageDistance, m_warmUpDriftPerFrame);
            await warmUp.RunAsync(camera, scene, PlayerLevel);
        }
        finally
        {
            WarmingUp = false;
        }
    }

    /// <summary>A booster that will run, and whether it is free or covered by unlimited time.</summary>
    public readonly record struct PreLevelRun(Booster Booster, bool Free, bool Unlimited);
}
