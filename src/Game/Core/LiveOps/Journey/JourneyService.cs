/*
 * Owns the journey's saved state and its current ladder, and keeps them in step with the player's
 * level and the remote document. OnCreate loads the state and then listens for level changes; each
 * one refreshes the ladder, reports the new rungs, prefetches a background and raises Changed, but
 * pays nothing. The ladder is resolved on first use through AdoptLadder, and RefreshLadder
 * replaces it when the document changes and no hold is active. Load only notes that a backlog is
 * due; SettleBacklog pays it.
 */
using Core.Economy;
using DorvoBrumo.Backend.Save;

namespace Core.LiveOps.Journey;

/// <summary>
/// The journey: a permanent ladder of rungs that the player's level reaches. Regular rungs pay rewards, once; meta rungs unlock
/// a background for the menu.
/// </summary>
public sealed partial class JourneyService : Service<JourneyService>, IPlayerSaveReloadable, ISyncedSettings
{
    public const string LogTag = "[Journey]";
    public const string StateKey = "journey_state";

    const string LevelKey = "Int_CurrentLevel";

    readonly SavedState<JourneyState> m_saved = new(StateKey, LogTag);

    [Authored] JourneyConfig? m_config;
    [Authored] MetaBackgroundCatalog? m_metaCatalog;
    [Authored] IntVariable m_currentLevel = null!;

    JourneyLadder? m_ladder;
    int m_ladderHolds;
    /// <summary>
    /// The player's level when the ladder's fingerprint last changed. SettleBacklog pays silently
    /// up to here after such a change.
    /// </summary>
    int m_ladderAdoptedAtLevel;

    public event Action? Changed;

    /// <summary>The player has unlocked it, and there are rungs to show.</summary>
    public static bool IsAvailable => Instance.IsUnlocked && Instance.MilestoneCount > 0;

    public JourneyLadder Ladder => m_ladder ?? AdoptLadder(JourneyBundle.Doc, PlayerLevel);

    public bool HasLadder => Ladder.Source != JourneyLadder.LadderSource.None;

    public int PlayerLevel => m_currentLevel.Value;

    public IEnumerable<string> SyncedKeys => m_saved.SyncedKeys;

    JourneyState State => m_saved.Value;

    static MetaBackgroundService Backgrounds => MetaBackgroundService.Instance;

    static int CurrentBuildNumber => int.TryParse(BuildParameters.Instance.BuildNumber, out int build) ? build : 0;

    public override void OnCreate()
    {
        Load();
        Config.AddListener<int>(LevelKey, OnCurrentLevelChanged, invokeImmediately: false);
    }

    public void OnPlayerSaveReset()
    {
        Load();
        RefreshLadder(PlayerLevel, notify: false);
        RaiseChanged();
    }

    public bool RefreshLadder() => RefreshLadder(PlayerLevel, notify: true);

    /// <summary>Adopts the remote document if it has changed, unless the ladder is held.</summary>
    public bool RefreshLadder(int asOfLevel, bool notify)
    {
        if (m_ladderHolds > 0) return false;
        var doc = JourneyBundle.Doc;
        // Comparing references is enough, since JourneyBundle returns the same object until the
        // text changes.
        if (m_ladder != null && m_ladder.EvaluatedDoc == doc) return false;
        AdoptLadder(doc, asOfLevel);
        if (notify) RaiseChanged();
        return true;
    }

    /// <summary>Until it is released, no new document changes the rungs.</summary>
    public void HoldLadder()
    {
        // Resolves the ladder before the hold begins; the getter ignores holds, so a later first
        // read would adopt whatever document had arrived by then.
        _ = Ladder;
        m_ladderHolds++;
    }

    /// <summary>
    /// Holds are counted, so the ladder stays fixed until the last holder lets go. Releasing adopts
    /// nothing by itself: a new document waits for the next RefreshLadder.
    /// </summary>
    public void ReleaseLadder() => m_ladderHolds = Math.Max(m_ladderHolds - 1, 0);

    /// <summary>Makes every reached rung unpaid again, without a new analytics instance or a silent settle.</summary>
    public void DebugResetProgress()
    {
        m_saved.Value = new JourneyState
        {
            StartSentContentVersion = State.StartSentContentVersion,
            CompletedSentContentVersion = State.CompletedSentContentVersion,
        };
        // Records the current build and fingerprint as settled, so SettleBacklog doesn't silently
        // pay the rungs that were just made unpaid.
        MarkSettled();
    }

    JourneyLadder AdoptLadder(JourneyBundleDto? doc, int asOfLevel)
    {
        var before = m_ladder;
        var ladder = m_ladder = JourneyLadder.Resolve(doc, m_config != null ? m_config.Document : null, KnownMetaTest());
        // A new document with the same fingerprint keeps the earlier level, so it causes no
        // further silent payout. On the first adoption there is no ladder before it, and the level
        // is taken.
        if (before?.Fingerprint != ladder.Fingerprint) m_ladderAdoptedAtLevel = asOfLevel;

        if (ladder.WasRemoteRejected)
        {
            Log.Warning($"{LogTag} {JourneyBundle.Key} rejected, running the {(m_config != null ? "asset" : "empty")} "
                + $"ladder instead:\n • {string.Join("\n • ", ladder.RejectionProblems)}");
        }
        else if (before != null)
        {
            Log.Message($"{LogTag} Ladder adopted from {ladder.Source}: v{ladder.ContentVersion}, "
                + $"{ladder.MilestoneCount} milestones, fingerprint {ladder.Fingerprint}.");
        }

        if (ladder.DroppedMilestoneIds is { Count: > 0 } dropped)
        {
            Log.Message($"{LogTag} {dropped.Count} rung(s) name backgrounds or reward types "
                + $"this build doesn't have and were left out: {string.Join(", ", dropped)}");
        }

        return ladder;
    }

    Func<string, bool>? KnownMetaTest()
    {
        var catalog = m_metaCatalog != null ? m_metaCatalog : Backgrounds.Catalog;
        if (catalog != null) return id => catalog.IndexOf(id) >= 0;
        Log.Warning($"{LogTag} No MetaBackgroundCatalog to check the ladder against — "
            + "rungs naming backgrounds this build doesn't have will show without art.");
        return null;
    }

    void OnCurrentLevelChanged(int oldLevel, int newLevel)
    {
        // Changes that arrive while the save service is mirroring report no rungs and raise no
        // Changed.
        if (PlayerSaveService.IsMirroring) return;
        // The old level is passed so that rungs reached by this very step aren't settled silently
        // as backlog. Going from 9 to 10 with a new ladder, a ladder change settles through 9, and
        // a rung at 10 is left for the screen.
        RefreshLadder(oldLevel, notify: false);
        EnsureStartSent();
        ReportReachedRungs(oldLevel, newLevel);
        PrefetchNextMeta();
        RaiseChanged();
    }

    void Load()
    {
        m_saved.Load();
        int settled = State.SettledBuildNumber;
        m_mustSettleBacklog = settled == JourneyState.NeverSettled || settled != CurrentBuildNumber;
    }

    void RaiseChanged() => Listeners.Notify(Changed);
}
