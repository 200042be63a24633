using System.Collections;
using System.Numerics;
using Core.LiveOps.Traps;
using Core.Texts;
using Engine.Loop;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The way over the stones to the island, with the crowd on the player's stone.</summary>
public sealed class TroubleTrapScreen : LiveOpsPopup<TroubleTrapEventController>
{
    const float SkipTriggerActivationDelay = 1;
    const float AnimationStartDelay = 0.75f, HopDuration = 0.35f, JumpHeight = 350;
    const float DelayBetweenAvatars = 0.03f, DelayAfterSelfHop = 0.45f, DelayBeforeFailStart = 0.5f;
    const float SinkDistance = 143, SinkDuration = 0.8f, SinkEndDelay = 0.4f, DelayAfterSinks = 1.69f, DelayWithoutSinks = 0.2f;
    const float LevelTextAnimDuration = 0.2f, PlayersTextAnimDuration = 0.5f;
    const string StepTooltipKey = "trouble_trap.tooltip_steps", RewardTooltipKey = "trouble_trap.tooltip_reward";
    const string PlayersLeftTooltipKey = "trouble_trap.tooltip_players_left";

    [Authored] Text m_levelText = null!, m_playersText = null!, m_headerText = null!, m_grandPrizeAmountText = null!;
    [Authored] List<SceneObject> m_countdownObjects = [];
    [Authored] SceneObject m_closeButton = null!, m_skipButton = null!;
    [Authored] Feedback? m_arrivalFeedback;
    [Authored] SceneObject m_avatarTemplate = null!, m_avatarParent = null!;
    [Authored] Tooltip m_tooltip = null!;

    readonly List<TroubleTrapAvatarView> m_views = [];
    OpenMode m_openMode = OpenMode.Manual;
    Routine? m_skipArm;
    bool m_dismissLocked;

    /// <summary>Set once a fall has been shown: the run is released then, but the screen stays as it is.</summary>
    bool m_isOutcomeLatched;

    bool m_choreoRunning;

    protected override long ShownRemainingMs => Feature.IsResolved ? 0 : Feature.RemainingMs;

    /// <summary>The run that it shows is released, and its window may have ended meanwhile.</summary>
    protected override bool StaysWhenSwitchedOff => m_isOutcomeLatched;

    static bool IsResolvingFail => Feature.NeedsResolve && !Feature.IsWon;

    static string HeaderKey => Feature.IsResolved && !Feature.IsWon
        ? Feature.IsEliminated ? TrapTexts.FailedKey : TrapTexts.TimesUpKey
        : Feature.CurrentProgress > 0 ? TrapTexts.CongratulationsKey : TrapTexts.InfoKey;

    /// <summary>The start, the stones in their order, and the island.</summary>
    [Authored] List<TroubleTrapStation> Stations { get; set; } = [];

    int IslandStation => Stations.Count - 1;

    /// <summary>For the next showing.</summary>
    public void SetOpenMode(OpenMode mode) => m_openMode = mode;

    [Callable]
    public void OnInfoClicked() => Hub.TroubleTrapInfoUI.Show();

    [Callable]
    public void OnSkipClicked() => Leave(isSkipAsGood: !IsResolvingFail);

    [Callable]
    public void OnCloseClicked() => Leave(isSkipAsGood: false);

    public override void OnCreate()
    {
        foreach (var (index, station) in Stations.Index())
        {
            station.SetNumber(index);
            TroubleTrapClickSurface.Ensure(station.TooltipHitArea);
            station.TooltipHitArea.Clicked.Add(() => OnStationTapped(index));
        }
    }

    protected override void OnOpen()
    {
        m_isOutcomeLatched = m_choreoRunning = false;
        base.OnOpen();
        m_skipButton.SetActive(false);
        foreach (var station in Stations) station.TooltipHitArea.Owner.SetActive(m_openMode == OpenMode.Manual);
        StartRoutine(RunOpenFlow());
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        m_openMode = OpenMode.Manual;
        ClearAvatars();
    }

    protected override void Refresh()
    {
        if (m_isOutcomeLatched) return;
        m_grandPrizeAmountText.Value = NumberFormat.Grouped(Feature.GrandPrizeAmount);
        foreach (var chrome in m_countdownObjects) chrome.SetActive(!Feature.IsResolved || Feature.IsWon);
        m_headerText.Value = Loc.Get(HeaderKey, ("n", Feature.RequiredWins));
        if (!m_choreoRunning) SetTexts(Feature.CurrentProgress);
    }

    static void SetCount(Text text, int count, int total) => text.Value = $"{Math.Clamp(count, 0, total)}/{total}";

    static IEnumerator CountText(Text text, int from, int to, int total, float duration, float delay)
    {
        if (from == to) yield break;
        yield return Wait.RealSeconds(delay);
        for (float t = 0; t < 1; t += Time.UnscaledDelta / duration)
        {
            SetCount(text, (int)MathF.Round(float.Lerp(from, to, 1 - (1 - t) * (1 - t))), total);
            text.Owner.LocalScale = new Vector3(1 + 0.1f * MathF.Sin(MathF.PI * t));
            yield return null;
        }

        SetCount(text, to, total);
        text.Owner.LocalScale = Vector3.One;
    }

    void SetTexts(int progress)
    {
        m_levelText.Owner.LocalScale = m_playersText.Owner.LocalScale = Vector3.One;
        SetCount(m_levelText, progress, Feature.RequiredWins);
        SetCount(m_playersText, Feature.GetRemainingPlayers(progress), Feature.LobbySize);
    }

    IEnumerator RunOpenFlow()
    {
        int current = Feature.CurrentProgress, first = Math.Clamp(Feature.LastAnimatedProgress, 0, current);

        // The last hops of a won run can't be skipped.
        SetDismissLocked(Feature.IsWon && first < current);
        ApplyStationVisibility(first);
        if (!Feature.IsJoined) yield break;
        if (first == current) SnapAvatars(current);
        else
        {
            yield return PlayProgressAnimations(first, current, selfFails: false);
            Feature.MarkAnimatedProgress(current);
        }

        if (IsResolvingFail)
        {
            yield return PlayProgressAnimations(current, current + 1, selfFails: true);
            LatchOutcome();
        }

        SetDismissLocked(false);
    }

    /// <summary>Jumps to where the choreography would end.</summary>
    /// <param name="isSkipAsGood">A show that is cut short is reported as finished.</param>
    void Leave(bool isSkipAsGood)
    {
        if (m_dismissLocked) return;
        bool isFinished = isSkipAsGood || !m_choreoRunning;
        if (m_choreoRunning) FinishSkipState();
        Feature.NotifyScreenClosed(isFinished);
        Close();
    }

    void FinishSkipState()
    {
        StopAllRoutines();
        m_choreoRunning = false;
        int progress = Feature.CurrentProgress;
        Feature.MarkAnimatedProgress(progress);
        ApplyStationVisibility(progress);
        SnapAvatars(progress);
        SetTexts(progress);
        if (IsResolvingFail) LatchOutcome();
    }

    void LatchOutcome()
    {
        m_isOutcomeLatched = true;
        Feature.MarkResolveSeen();
    }

    void SetDismissLocked(bool locked)
    {
        m_dismissLocked = locked;
        m_closeButton.SetActive(!locked);
        m_skipArm?.Stop();
        if (!locked && m_openMode == OpenMode.Sequence) m_skipArm = StartRoutine(ArmSkipDelayed());
    }

    IEnumerator ArmSkipDelayed()
    {
        yield return Wait.RealSeconds(SkipTriggerActivationDelay);
        m_skipButton.SetActive(true);
    }

    IEnumerator PlayProgressAnimations(int from, int to, bool selfFails)
    {
        m_choreoRunning = true;
        for (int step = from; step < to; step++) yield return PlayOneHop(step, step + 1, selfFails);
        m_choreoRunning = false;
    }

    /// <summary>The crowd hops on. Those who stay behind jump into the water, and their stone goes under.</summary>
    IEnumerator PlayOneHop(int prev, int cur, bool selfFails)
    {
        var (entries, source, target) = (Feature.GetStepEntries(prev, cur), GetStation(prev), GetStation(cur));
        BuildAvatars(entries, prev);
        SetTexts(prev);
        var survives = m_views.Index()
            .ToLookup(view => entries[view.Index] is { IsPlayer: false } bot ? bot.IsAliveAt(cur) : !selfFails);
        yield return Wait.RealSeconds(AnimationStartDelay);

        if (!selfFails) StartRoutine(CountText(m_levelText, prev, cur, Feature.RequiredWins, LevelTextAnimDuration, delay: 0));
        StartRoutine(
            CountText(m_playersText, Feature.GetRemainingPlayers(prev), Feature.GetRemainingPlayers(cur), Feature.LobbySize,
            PlayersTextAnimDuration, delay: HopDuration));
        foreach (var (slot, (index, view)) in survives[true].Index())
        {
            bool isPlayer = entries[index].IsPlayer;
            view.PlayHopTo(target.PickAnchor(slot), JumpHeight, HopDuration, isPlayer ? () => OnPlayerLanded(cur) : null);
            yield return Wait.RealSeconds(isPlayer ? DelayAfterSelfHop : DelayBetweenAvatars);
        }

        yield return Wait.RealSeconds(HopDuration);
        target.Trigger(TroubleTrapStation.JumpOn);
        yield return Wait.RealSeconds(DelayBeforeFailStart);

        foreach (var (slot, (_, view)) in survives[false].Index())
        {
            view.Order = m_views.Count + slot;
            TrapAvatarView.SortByOrder(m_views);
            view.PlaySink(
                source.PickAnchor(slot, fail: true), JumpHeight / 2, HopDuration, SinkDistance, SinkDuration, SinkEndDelay);
            yield return Wait.RealSeconds(DelayBetweenAvatars);
        }

        if (source != target) source.Trigger(TroubleTrapStation.JumpOff);
        yield return Wait.RealSeconds(survives[false].Any() ? DelayAfterSinks : DelayWithoutSinks);
    }

    void OnPlayerLanded(int progress)
    {
        GetStation(progress).Welcome();
        if (progress >= Feature.RequiredWins) m_arrivalFeedback?.Play();
    }

    /// <summary>A run that is longer than the path stays on the last stone until it is won.</summary>
    TroubleTrapStation GetStation(int progress) =>
        Stations[progress >= Feature.RequiredWins ? IslandStation : Math.Clamp(progress, 0, IslandStation - 1)];

    /// <summary>The stations before this one are gone.</summary>
    void ApplyStationVisibility(int progress)
    {
        int first = Stations.IndexOf(GetStation(progress));
        foreach (var (index, station) in Stations.Index()) station.Show(index >= first);
    }

    /// <summary>Earlier entries stand in front of later ones.</summary>
    void BuildAvatars(List<TrapEntry> entries, int progress)
    {
        ClearAvatars();
        foreach (var (index, entry) in entries.Index())
        {
            var view = m_avatarTemplate.Clone(m_avatarParent).Get<TroubleTrapAvatarView>()!;
            (view.Owner.Name, view.Order) = (entry.IsPlayer ? "Avatar_Self" : $"Avatar_{index}", entries.Count - 1 - index);
            view.Show(entry, GetStation(progress).PickAnchor(index));
            m_views.Add(view);
        }

        TrapAvatarView.SortByOrder(m_views);
    }

    void SnapAvatars(int progress) => BuildAvatars(Feature.GetStepEntries(Math.Max(0, progress - 1), progress)
        .FindAll(entry => entry.IsPlayer ? !Feature.IsEliminated : entry.IsAliveAt(progress)), progress);

    void ClearAvatars()
    {
        foreach (var view in m_views) view.Discard();
        m_views.Clear();
    }

    void OnStationTapped(int station)
    {
        var anchor = Stations[station].TooltipAnchor;
        m_tooltip.ShowText(anchor, ResolveTooltipText(station), extendRight: Owner.ToLocal(anchor.Owner.Position).X < 0);
    }

    string ResolveTooltipText(int station) => station == IslandStation ? Loc.Get(RewardTooltipKey)
        : Feature.IsJoined && station == Feature.CurrentProgress
            ? Loc.Get(PlayersLeftTooltipKey, ("n", Feature.GetRemainingPlayers(station)))
        : Loc.Get(StepTooltipKey);

    public enum OpenMode
    {
        /// <summary>Opened by a flow: a tap anywhere goes on.</summary>
        Sequence,

        /// <summary>Opened by the player: the stations explain themselves.</summary>
        Manual,
    }
}
