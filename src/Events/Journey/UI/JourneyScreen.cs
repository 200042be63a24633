/*
 * Runs the ladder popup: m_entries holds a record for each rung, built from JourneyService, and
 * the scroll rect calls back to rent, bind and return the pooled rows in view. m_bar shares that
 * list, and a change of the shown level goes through ShowLevel, which updates the fill fractions
 * and passes them to the rows. Opening subscribes, builds, scrolls to the frontier, then starts a
 * claim run or a plain climb. A run pays one rung at a time, and IsAutoClaiming holds off rebuilds
 * and the close button until EndAutoClaim.
 */
using System.Numerics;
using System.Runtime.ExceptionServices;
using Core.Economy;
using Core.Texts;
using Core.UI;
using Engine.Languages;
using Engine.UI;
using Foundation.Rendering;
using Foundation.UIComponents;

namespace Core.LiveOps.Journey;

/// <summary>The ladder as a trail of rows with one bar through them. It pays the rungs that wait as soon as it opens.</summary>
public sealed class JourneyScreen : Popup, ILazyScrollRectController
{
    /// <summary>
    /// In levels: a rung at 10 counts as stood on from 9.999 to 10.001, since the shown level is a
    /// float that a climb computes.
    /// </summary>
    const float OnMilestoneTolerance = 0.001f;

    [Authored] LazyScrollRect m_scroll = null!;
    [Authored] LocalizedText m_hint = null!;
    [Authored] SceneObject m_emptyState = null!;
    [Authored] PrefabPool m_regularRowPool = null!;
    [Authored] PrefabPool m_metaRowPool = null!;
    [Authored] PrefabPool m_capRowPool = null!;
    [Authored] float m_scrollToMilestoneDuration = 0.45f;
    [Authored] float m_delayBetweenMilestones = 0.25f;
    [Authored] RewardCopies m_rewardCopies = null!;

    /// <summary>Over the whole screen during a run, so that nothing else can be touched.</summary>
    [Authored] SceneObject? m_skipButton;

    [Authored] JourneyLevelIndicator m_levelIndicator = null!;

    /// <summary>0 makes every climb instant.</summary>
    [Authored] float m_fillClimbSecondsPerLevel = 0.04f;

    [Authored] float m_fillClimbMinDuration = 0.25f;
    [Authored] float m_fillClimbDuration = 0.9f;
    [Authored] EaseSelector m_fillClimbEase = JTEase.OutQuad;

    /// <summary>One for each rung, from the bottom up.</summary>
    readonly List<JourneyRowData> m_entries = [];

    /// <summary>
    /// Holds the same list instance as m_entries, so the list is cleared and refilled in place and
    /// must not be swapped for a new one.
    /// </summary>
    readonly JourneyBar m_bar;

    /// <summary>The rungs that are in view, by their index.</summary>
    readonly Dictionary<int, JourneyRow> m_realizedRows = [];

    FPSRequestHandle m_fpsHandle;

    /// <summary>The player has tapped: the rest of the run is paid at once, and the screen closes.</summary>
    bool m_isSkipped;

    /// <summary>The last background that the run unlocked; it is presented afterwards.</summary>
    string? m_lastClaimedMetaId;

    /// <summary>Fractional during a climb.</summary>
    float m_displayedLevel;

    /// <summary>
    /// The ends of the latest climb. ShowClimb interpolates between them, and the debug switch
    /// jumps to the upper one.
    /// </summary>
    float m_climbFromLevel, m_climbToLevel;

    /// <summary>Version of the latest climb or instant fill; an older climb leaves the bar alone when it ends.</summary>
    int m_climbSerial;

    /// <summary>
    /// Valid while a climb runs, which also hides the level indicator.
    /// </summary>
    TweenHandle m_fillTween;

    public JourneyScreen() => m_bar = new JourneyBar(m_entries);

    /// <summary>
    /// Static, so it outlives the screen: OnClosed has to unsubscribe, or a closed screen would
    /// still be called.
    /// </summary>
    public static event Action? DebugSkipAnimationsChanged;

    /// <summary>For developers: rungs are paid at once, also those of a run that has begun.</summary>
    public static bool DebugSkipAnimations
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Listeners.Notify(DebugSkipAnimationsChanged);
        }
    }

    public bool IsAutoClaiming
    {
        get;
        private set => m_skipButton.SetActiveIfPresent(field = value);
    }

    static JourneyService Journey => JourneyService.Instance;

    static MetaBackgroundService Backgrounds => MetaBackgroundService.Instance;

    /// <summary>
    /// The bar stops at the top rung, which is the last entry: with a top rung at 50, a player at
    /// level 57 is shown at 50.
    /// </summary>
    int DisplayCeilingLevel => m_entries.Count > 0 ? m_entries[^1].UnlockLevel : 0;

    public override void OnCreate()
    {
        foreach (var pool in new[] { m_regularRowPool, m_metaRowPool, m_capRowPool }) WarnIfAutoReturns(pool);
    }

    /// <summary>Builds the rows anew and keeps the scroll position. A running claim is left alone.</summary>
    public void Refresh()
    {
        // A run addresses m_entries by index and awaits the climb; a rebuild would replace the
        // entries and kill that climb. EndAutoClaim catches up afterwards.
        if (IsAutoClaiming) return;
        double position = m_scroll.Position;
        BuildEntries();
        m_emptyState.SetActive(m_entries.Count == 0);
        m_scroll.Refresh();
        SetScrollPosition(position);
    }

    /// <summary>One row for each rung, and the cap above them.</summary>
    public int GetItemCount() => m_entries.Count == 0 ? 0 : m_entries.Count + 1;

    /// <summary>
    /// Read from the pool's template, so a row's height is known before one is rented, and rows of
    /// one pool share it.
    /// </summary>
    public double GetItemHeight(int index, Rect container) => PoolFor(index).Template.Get<Rect>()!.SizeDelta.Y;

    public void OnItemVisible(int index, out object? view, out Rect? viewTransform)
    {
        var rented = PoolFor(index).Rent();
        var rect = rented.Get<Rect>()!;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0.5f, 0);
        rented.Owner.LocalScale = Vector3.One;
        (view, viewTransform) = (rented, rect);
        // The cap has the index m_entries.Count and no entry, so it is never realized and gets
        // neither a fill nor a binding.
        if (index < m_entries.Count && rented.Owner.TryGet(out JourneyRow? row)) Realize(index, row);
    }

    public void OnItemInvisible(int index, object view)
    {
        // The handler must come off before the row goes back to its pool. Realize adds it on each
        // rent, so a recycled postcard would otherwise report one tap several times.
        if (m_realizedRows.Remove(index, out var row) && row is JourneyMetaRow postcard) postcard.UseClicked -= OnRowUseClicked;
        PrefabPool.TryReturnInstance(view as PoolObject);
    }

    public void OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex) { }

    /// <summary>
    /// The indicator may show only at rest between rungs: not during a run or a climb, nor where a
    /// rung's own row already gives the level.
    /// </summary>
    public override void OnLateUpdate() => m_levelIndicator.Follow(
        FindTipInView(), mayShow: !IsAutoClaiming && !m_fillTween.IsValid && !IsStandingOnMilestone(), m_displayedLevel);

    protected override void OnOpen()
    {
        m_levelIndicator.Reset();
        DebugSkipAnimationsChanged += OnDebugSkipAnimationsChanged;
        Journey.Changed += Refresh;
        Journey.HoldLadder();
        Backgrounds.ActiveChanged += OnActiveMetaChanged;
        Backgrounds.SelectionChanged += OnActiveMetaChanged;
        Localization.SelectedLocaleChanged += OnLocaleChanged;

        // The controller has to be set before Refresh, because the scroll rect asks it for the
        // rows. SnapToFrontier then replaces the position that Refresh kept, and the run starts
        // last, on rows that are already in place.
        m_scroll.SetController(this);
        Refresh();
        SnapToFrontier();
        m_fpsHandle = AdaptiveFPSService.Instance.AddFPSRequester(this, FPSMode.UltraHigh);
        TryStartAutoClaim();
    }

    protected override void OnClosed()
    {
        // Read before the flag is cleared: closing in the middle of a run reports false.
        // EndAutoClaim clears the flag before it closes, so a run that was skipped to its end
        // reports true.
        bool wasFinished = !IsAutoClaiming;
        IsAutoClaiming = false;
        DebugSkipAnimationsChanged -= OnDebugSkipAnimationsChanged;
        Localization.SelectedLocaleChanged -= OnLocaleChanged;
        m_fpsHandle.Dispose();
        m_fpsHandle = default;
        m_fillTween.Kill();

        Journey.Changed -= Refresh;
        Backgrounds.ActiveChanged -= OnActiveMetaChanged;
        Backgrounds.SelectionChanged -= OnActiveMetaChanged;
        Journey.NotifyScreenClosed(wasFinished);
        // Pairs with HoldLadder in OnOpen; the service hears of the closing while the ladder is
        // still held.
        Journey.ReleaseLadder();
    }

    /// <summary>
    /// Ignored during a run, which the player can only cut short through Skip.
    /// </summary>
    [Callable]
    void OnCloseButtonClicked()
    {
        if (!IsAutoClaiming) Close();
    }

    void BuildEntries()
    {
        string activeId = Backgrounds.ActiveId;
        m_entries.Clear();
        foreach (var (i, rung) in Journey.Milestones.Index())
        {
            // Reached and Claimed differ while a payout waits: for a player at level 12, a pending
            // rung at 10 is reached but not claimed, and the run has to pay it.
            bool isReached = Journey.IsReached(rung);
            m_entries.Add(new JourneyRowData(
                rung.Id, rung.UnlockLevel, rung.Kind, rung.Rewards, rung.MetaId, isReached,
                Claimed: isReached && !Journey.IsPendingPayout(rung), Selected: rung.HasBackground && rung.MetaId == activeId,
                IsLadderBottom: i == 0, IsLadderTop: i == Journey.MilestoneCount - 1));
        }

        // TrueForAll is true for an empty list, so a ladder without rungs gets the end hint too.
        m_hint.Key = m_entries.TrueForAll(static entry => entry.Reached) ? "journey.hint_end" : "journey.hint";
        // The entries are new, so the bar is marked dirty before the fill is applied to them. The
        // fill starts at the level already animated, not the player's, which leaves the difference
        // for the climb.
        m_bar.SetDirty();
        SetFillLevelInstant(Journey.AnimatedThroughLevel);
    }

    void SnapToFrontier()
    {
        if (m_entries.Count == 0) return;
        // A negative frontier means there is no such rung; the view then goes to m_entries.Count,
        // the cap.
        SetScrollPosition(GetCenteredPosition(Journey.FrontierIndex() is >= 0 and var frontier ? frontier : m_entries.Count));
    }

    double GetCenteredPosition(int index)
    {
        m_scroll.PrecalculateTotalHeights();
        // Puts the row's middle in the middle of the viewport: a middle at 1500 in a viewport 1000
        // high gives 1000. For the lowest rows it can be negative, as with 200 - 500 = -300, which
        // SetScrollPosition raises to 0.
        return m_scroll.GetItemPosition(index, 0.5) - m_scroll.Viewport.Height / 2;
    }

    void SetScrollPosition(double position)
    {
        m_scroll.PrecalculateTotalHeights();
        m_scroll.Position = Math.Max(position, 0);
        m_scroll.UpdateNow();
    }

    void OnRowUseClicked(string metaId)
    {
        // Success needs no step here, since the rows follow through OnActiveMetaChanged. A missing
        // download only warns; other refusals rebuild the rows from the service's state.
        var result = Backgrounds.TrySelect(metaId);
        if (result == MetaSelectResult.NotDownloaded) UIController.Instance!.ShowWarningText(Loc.Get("_noInternetInfo"));
        else if (result != MetaSelectResult.Success) Refresh();
    }

    /// <summary>The rows follow the background that the menu shows, not the one that was asked for.</summary>
    void OnActiveMetaChanged(string _)
    {
        // During a run, ClaimAsync marks the selected row itself.
        if (IsAutoClaiming) return;
        string activeId = Backgrounds.ActiveId;
        int index = m_entries.FindIndex(entry => entry.HasBackground && entry.MetaId == activeId);
        if (index >= 0) MarkEntrySelected(index);
        else Refresh();
    }

    void MarkEntrySelected(int index)
    {
        for (int i = 0; i < m_entries.Count; i++)
        {
            // Only entries whose flag changes are replaced and rebound: moving the selection from
            // 3 to 7 touches just those two rows.
            if (m_entries[i].Selected == (i == index)) continue;
            m_entries[i] = m_entries[i].WithSelected(i == index);
            RebindRealizedRow(i);
        }
    }

    void OnLocaleChanged(Locale _)
    {
        // Bind kills a row's tweens and resets its look, which would cut off a claim animation.
        // Rows out of view need nothing, as they are bound when they appear.
        if (IsAutoClaiming) return;
        foreach (int index in m_realizedRows.Keys) RebindRealizedRow(index);
    }

    void WarnIfAutoReturns(PrefabPool pool)
    {
        if (pool.Template.AutoReturnAfterMs < 0) return;
        Log.Error($"{JourneyService.LogTag} Pool '{pool.Owner.Name}' template has AutoReturnAfterMs >= 0; rows will vanish while "
            + "scrolled into view. Set the template's AutoReturnAfterMs to -1.", this);
    }

    PrefabPool PoolFor(int index) =>
        index >= m_entries.Count ? m_capRowPool : m_entries[index].IsMeta ? m_metaRowPool : m_regularRowPool;

    void Realize(int index, JourneyRow row)
    {
        m_realizedRows[index] = row;
        // Geometry is stored by kind, so the first row of a kind to appear is measured and later
        // ones reuse it.
        if (!m_bar.GeometryOf(index).IsValid) m_bar.SetGeometry(m_entries[index].Kind, row.Measure());
        row.Bind(m_entries[index]);
        if (row is JourneyMetaRow postcard) postcard.UseClicked += OnRowUseClicked;

        // A row's span depends on the kind above it, which may just have been measured.
        foreach (var (i, each) in m_realizedRows) each.ProgressFill.SetSpans(m_bar.CentreOffsetFor(i), m_bar.TotalSpanFor(i));
        // Bind has set the fill already, but with the old spans. SetFill turns fractions into
        // heights by means of the spans, so the fills are pushed again once these are right.
        PushFillsToRealizedRows();
    }

    void RebindRealizedRow(int index)
    {
        if (m_realizedRows.TryGetValue(index, out var row)) row.Bind(m_entries[index]);
    }

    void PushFillsToRealizedRows()
    {
        foreach (var (index, row) in m_realizedRows)
        {
            // BuildEntries pushes fills before the scroll rect is refreshed, so rows of a longer,
            // earlier list may still be realized: after a drop from 12 rungs to 10, indices 10 and
            // 11 have no entry.
            if (index < m_entries.Count) row.SetProgressFill(m_entries[index]);
        }
    }

    /// <summary>
    /// Only sets the flag. AwaitStepAsync sees it on its next pass, the remaining rungs are paid
    /// without steps, and EndAutoClaim closes the screen.
    /// </summary>
    [Callable]
    void Skip() => m_isSkipped = true;

    void TryStartAutoClaim()
    {
        if (m_entries.Count > 0) (Journey.HasPendingClaims ? RunAutoClaimAsync(Showing) : ClimbToPlayerAsync()).Forget();
    }

    Promise ClimbToPlayerAsync()
    {
        // Recorded before the climb, so closing halfway does not replay it on the next opening.
        Journey.SetAnimatedThroughLevel(Journey.PlayerLevel);
        return AnimateFillToLevelAsync(Journey.PlayerLevel);
    }

    /// <summary>Pays the waiting rungs one after the other: scroll, climb, claim, break the lock.</summary>
    async Promise RunAutoClaimAsync(int showing)
    {
        (IsAutoClaiming, m_isSkipped, m_lastClaimedMetaId) = (true, false, null);
        try
        {
            await Promise.Yield(); // a run without animations would close the screen while it is still being switched on
            // The lowest claimable rung is looked up afresh on each pass. The token ties the run
            // to one opening, so it stops once that opening is over, even if the screen has been
            // opened again.
            while (IsStillShowing(showing) && m_entries.FindIndex(entry => entry.Claimable) is >= 0 and var index)
                await ClaimAsync(index, showing);
            // A refused claim may leave a payout pending; the bar then stays where it is instead
            // of climbing past that rung.
            if (IsStillShowing(showing) && !Journey.HasPendingClaims) await ClimbToPlayerAsync();
        }
        finally
        {
            // Once this opening is over, the flags may belong to a later one and must not be
            // touched.
            if (IsStillShowing(showing)) EndAutoClaim();
        }
    }

    async Promise ClaimAsync(int index, int showing)
    {
        var entry = m_entries[index];
        bool isSilent = entry.UnlockLevel <= Journey.SilentClaimMaxLevel;
        // Steps are passed as delegates, so a silent or skipped rung never starts them and goes
        // straight to its claim.
        await PresentAsync(() => ScrollToMilestoneAsync(index));
        await PresentAsync(() => AnimateFillToLevelAsync(entry.UnlockLevel));
        // Nothing is paid after the screen closes; the rung is left unclaimed for another time.
        if (!IsStillShowing(showing)) return;

        m_entries[index] = m_entries[index].AsClaimed(); // also if it is refused, or the run would never end
        if (Journey.TryClaim(entry.MilestoneId, isAutoClaim: false) != JourneyClaimResult.Success) return;
        if (entry.HasBackground && !isSilent) m_lastClaimedMetaId = entry.MetaId;
        await PresentAsync(() => PlayClaimAnimationAsync(index));
        if (!IsStillShowing(showing)) return;

        if (entry.HasBackground && Backgrounds.CanSelect(entry.MetaId) == MetaSelectResult.Success) MarkEntrySelected(index);
        // Needed when no animation ran, since the row still has its unclaimed look then. After an
        // animation it settles the final state.
        RebindRealizedRow(index);
        await PresentAsync(() => Promise.Wait(m_delayBetweenMilestones));

        Promise PresentAsync(Func<Promise> step) =>
            isSilent || !IsAnimating(showing) ? Promise.Resolved() : AwaitStepAsync(step, showing);
    }

    bool IsAnimating(int showing) => IsStillShowing(showing) && !DebugSkipAnimations && !m_isSkipped;

    /// <summary>Waits for a step, but lets it go on alone when the screen closes or the run is skipped.</summary>
    async Promise AwaitStepAsync(Func<Promise> step, int showing)
    {
        bool isOver = false;
        ExceptionDispatchInfo? failure = null;
        // The step runs unawaited, so the loop can leave it behind. One that ends at once sets
        // isOver before the loop, and no frame is lost.
        WatchAsync().Forget();
        while (!isOver && IsAnimating(showing)) await Promise.Yield();
        // Rethrown here with its first stack trace, so it reaches the run and not just the
        // forgotten watcher. A failure after a skip or a closing does not match the filter and
        // stays with the watcher.
        failure?.Throw();

        async Promise WatchAsync()
        {
            try { await step(); }
            catch (Exception exception) when (IsAnimating(showing)) { failure = ExceptionDispatchInfo.Capture(exception); }
            finally { isOver = true; }
        }
    }

    void EndAutoClaim()
    {
        // Cleared first, because Refresh returns early while a run is on.
        IsAutoClaiming = false;
        // A new place's postcard already says "You are here". That comes true on the next screen, while this one fades.
        if (m_lastClaimedMetaId == null) Refresh();
        else UIController.Instance!.ShowJourneyMetaUnlockedUI(m_lastClaimedMetaId);
        // A run that unlocked no background and was not skipped leaves the screen open.
        if (m_lastClaimedMetaId != null || m_isSkipped) Close();
    }

    async Promise ScrollToMilestoneAsync(int index)
    {
        await m_scroll.AnimateToPosition(GetCenteredPosition(index), m_scrollToMilestoneDuration, JTEase.InOutQuad);
        // Brings the rows up to date with the final position, so that the claim animation can find
        // the target row.
        if (IsOpen) m_scroll.UpdateNow();
    }

    async Promise PlayClaimAnimationAsync(int index)
    {
        // The row is null if it is not in view; the rewards then fly from the screen's own
        // position, as they do for a postcard.
        var (entry, row) = (m_entries[index], m_realizedRows.GetValueOrDefault(index));
        var start = Owner.Position;
        if (row is JourneyMetaRow postcard) await postcard.PlayUnlockAsync();
        if (row is JourneyRegularRow regular)
        {
            await regular.PlayClaimAnimationAsync();
            start = regular.RewardAnchorPosition;
        }

        await m_rewardCopies.PlayAsync(Reward.ToRewards(entry.Rewards), _ => start);
    }

    void OnDebugSkipAnimationsChanged()
    {
        // Switching the flag on in mid-climb jumps to the climb's end; switching it off changes
        // nothing.
        if (DebugSkipAnimations && m_fillTween.IsValid) SetFillLevelInstant(m_climbToLevel);
    }

    void SetFillLevelInstant(float level)
    {
        // Raised before the kill, so that a climb which resumes afterwards finds itself outdated
        // and leaves the level alone.
        m_climbSerial++;
        m_fillTween.Kill();
        ShowLevel(MathF.Min(level, DisplayCeilingLevel));
    }

    /// <summary>The bar never climbs down.</summary>
    async Promise AnimateFillToLevelAsync(int targetLevel)
    {
        float from = m_displayedLevel, to = Math.Min(targetLevel, DisplayCeilingLevel);
        bool isInstant = m_fillClimbSecondsPerLevel <= 0 || to <= from || DebugSkipAnimations;
        // Even an animated climb passes through here: it kills the climb before it and takes a new
        // serial, while the level stays. A target below the shown level, say 10 at 12, keeps 12.
        SetFillLevelInstant(isInstant ? MathF.Max(from, to) : from);
        if (isInstant) return;

        int serial = m_climbSerial;
        (m_climbFromLevel, m_climbToLevel) = (from, to);
        // With the default values, 5 levels would take 0.2 s and are raised to 0.25, 10 take 0.4,
        // and 30 would take 1.2 and are cut to 0.9.
        float duration = Math.Clamp((to - from) * m_fillClimbSecondsPerLevel, m_fillClimbMinDuration, m_fillClimbDuration);
        m_fillTween = TweenUtility.AnimateValue(Vector4.Zero, Vector4.One, duration, m_fillClimbEase, new ContextParams(this),
            static (in c, in _, _, now) => ((JourneyScreen)c.Context1!).ShowClimb(now.X));
        await m_fillTween;
        // Sets the exact end level, unless a later climb or instant fill has taken over.
        if (IsOpen && serial == m_climbSerial) ShowLevel(to);
    }

    void ShowClimb(float progress)
    {
        // Interpolated in pixels, not levels, so the tip's speed follows the ease even where equal
        // heights cover unequal numbers of levels. Halfway means half the height.
        float pixel = float.Lerp(m_bar.LevelToPixel(m_climbFromLevel), m_bar.LevelToPixel(m_climbToLevel),
            Math.Clamp(progress, 0, 1));
        // The clamp keeps rounding in the conversion back from leaving the climb's range.
        ShowLevel(Math.Clamp(m_bar.PixelToLevel(pixel), m_climbFromLevel, m_climbToLevel));
    }

    void ShowLevel(float level)
    {
        // The only place that sets the shown level. The fractions must be applied before the push,
        // which reads them from the entries.
        m_displayedLevel = level;
        m_bar.ApplyFillFractions(level);
        PushFillsToRealizedRows();
    }

    bool IsStandingOnMilestone()
    {
        foreach (var entry in m_entries)
        {
            if (MathF.Abs(entry.UnlockLevel - m_displayedLevel) <= OnMilestoneTolerance) return true;
        }

        return false;
    }

    /// <summary>The height of the bar's tip in the world, if the viewport shows it.</summary>
    float? FindTipInView()
    {
        // The highest rung with any fill carries the tip. With none the index is -1, which no
        // realized row has, so the result is null, as it is for a row out of view.
        int front = m_entries.FindLastIndex(static entry => entry.SlotFill > 0 || entry.TopFill > 0);
        if (!m_realizedRows.TryGetValue(front, out var row)) return null;
        Span<Vector3> corners = stackalloc Vector3[4];
        m_scroll.Viewport.GetWorldCorners(corners);
        float tip = row.ProgressFill.FillTopWorld.Y;
        return tip >= corners[0].Y && tip <= corners[1].Y ? tip : null;
    }
}
