using System.Collections;
using System.Numerics;
using Core.LiveOps.Traps;
using Core.Texts;
using Engine.Loop;
using Engine.UI;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The way over the stones to the island, with the crowd on the player's stone.</summary>
public sealed partial class TroubleTrapScreen : LiveOpsPopup<TroubleTrapEventController>
{
    const float SkipTriggerActivationDelay = 1;

    [Authored] Text m_levelText = null!, m_playersText = null!, m_headerText = null!, m_grandPrizeAmountText = null!;
    [Authored] List<SceneObject> m_countdownObjects = [];
    [Authored] SceneObject m_closeButton = null!, m_skipButton = null!;

    OpenMode m_openMode;
    Routine? m_skipArm;
    bool m_dismissLocked;

    /// <summary>Set once a fall has been shown: the run is released then, but the screen stays as it is.</summary>
    bool m_isOutcomeLatched;

    public enum OpenMode
    {
        /// <summary>Opened by a flow: a tap anywhere goes on.</summary>
        Sequence,

        /// <summary>Opened by the player: the stations explain themselves.</summary>
        Manual,
    }

    protected override long ShownRemainingMs => Feature.IsResolved ? 0 : Feature.RemainingMs;

    static bool IsResolvingFail => Feature.NeedsResolve && !Feature.IsWon;

    static string HeaderKey => Feature.IsResolved && !Feature.IsWon
        ? Feature.IsEliminated ? TrapTexts.FailedKey : TrapTexts.TimesUpKey
        : Feature.CurrentProgress > 0 ? TrapTexts.CongratulationsKey : TrapTexts.InfoKey;

    /// <summary>For the next showing.</summary>
    public void SetOpenMode(OpenMode mode) => m_openMode = mode;

    [Callable]
    public void OnInfoClicked() => Hub.TroubleTrapInfoUI.Show();

    [Callable]
    public void OnSkipClicked()
    {
        if (m_dismissLocked) return;
        if (m_choreoRunning && !IsResolvingFail) FinishSkipState();
        OnCloseClicked();
    }

    [Callable]
    public void OnCloseClicked()
    {
        if (m_dismissLocked) return;
        bool wasRunning = m_choreoRunning;
        if (wasRunning) FinishSkipState();
        Feature.NotifyScreenClosed(animationFinished: !wasRunning);
        Close();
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

    void SetTexts(int progress)
    {
        m_levelText.Owner.LocalScale = m_playersText.Owner.LocalScale = Vector3.One;
        SetCount(m_levelText, progress, Feature.RequiredWins);
        SetCount(m_playersText, Feature.GetRemainingPlayers(progress), Feature.LobbySize);
    }

    static void SetCount(Text text, int count, int total) => text.Value = $"{Math.Clamp(count, 0, total)}/{total}";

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
}
