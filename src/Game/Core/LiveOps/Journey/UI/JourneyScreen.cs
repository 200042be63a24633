using Core.Texts;
using Core.UI;
using Engine.Localization;
using Foundation.Rendering;
using Foundation.UIComponents;

namespace Core.LiveOps.Journey;

/// <summary>The ladder as a trail of rows with one bar through them. It pays the rungs that wait as soon as it opens.</summary>
public sealed partial class JourneyScreen : Popup
{
    /// <summary>One for each rung, from the bottom up.</summary>
    readonly List<JourneyRowData> m_entries = [];

    readonly JourneyBar m_bar;

    [Authored] LazyScrollRect m_scroll = null!;
    [Authored] SceneObject m_emptyState = null!;

    FPSRequestHandle m_fpsHandle;

    public JourneyScreen() => m_bar = new JourneyBar(m_entries);

    static JourneyService Journey => JourneyService.Instance;

    static MetaBackgroundService Backgrounds => MetaBackgroundService.Instance;

    public override void OnCreate()
    {
        foreach (var pool in new[] { m_regularRowPool, m_metaRowPool, m_capRowPool }) WarnIfAutoReturns(pool);
    }

    /// <summary>Builds the rows anew and keeps the scroll position. A running claim is left alone.</summary>
    public void Refresh()
    {
        if (IsAutoClaiming) return;
        double position = m_scroll.Position;
        BuildEntries();
        m_emptyState.SetActive(m_entries.Count == 0);
        m_scroll.Refresh();
        SetScrollPosition(position);
    }

    protected override void OnOpen()
    {
        m_levelIndicator.Reset();
        DebugSkipAnimationsChanged += OnDebugSkipAnimationsChanged;
        Journey.Changed += Refresh;
        Journey.HoldLadder();
        Backgrounds.ActiveChanged += OnActiveMetaChanged;
        Backgrounds.SelectionChanged += OnActiveMetaChanged;
        Localization.SelectedLocaleChanged += OnLocaleChanged;

        m_scroll.SetController(this);
        Refresh();
        SnapToFrontier();
        m_fpsHandle = AdaptiveFPSService.Instance.AddFPSRequester(this, FPSMode.UltraHigh);
        TryStartAutoClaim();
    }

    protected override void OnClosed()
    {
        bool wasFinished = !IsAutoClaiming;
        IsAutoClaiming = false;
        DebugSkipAnimationsChanged -= OnDebugSkipAnimationsChanged;
        Localization.SelectedLocaleChanged -= OnLocaleChanged;
        AdaptiveFPSService.Instance.RemoveFPSRequester(m_fpsHandle);
        m_fpsHandle = default;
        m_fillTween.Kill();

        Journey.Changed -= Refresh;
        Backgrounds.ActiveChanged -= OnActiveMetaChanged;
        Backgrounds.SelectionChanged -= OnActiveMetaChanged;
        Journey.NotifyScreenClosed(wasFinished);
        Journey.ReleaseLadder();
    }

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
            bool isReached = Journey.IsReached(rung);
            m_entries.Add(new JourneyRowData(
                rung.Id, rung.UnlockLevel, rung.Kind, rung.Rewards, rung.MetaId, isReached,
                Claimed: isReached && !Journey.IsPendingPayout(rung), Selected: rung.HasBackground && rung.MetaId == activeId,
                IsLadderBottom: i == 0, IsLadderTop: i == Journey.MilestoneCount - 1));
        }

        m_bar.SetDirty();
        SetFillLevelInstant(Journey.AnimatedThroughLevel);
    }

    void SnapToFrontier()
    {
        if (m_entries.Count == 0) return;
        SetScrollPosition(GetCenteredPosition(Journey.FrontierIndex() is >= 0 and var frontier ? frontier : m_entries.Count));
    }

    double GetCenteredPosition(int index)
    {
        m_scroll.PrecalculateTotalHeights();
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
        var result = Backgrounds.TrySelect(metaId);
        if (result == MetaSelectResult.NotDownloaded) UIController.Instance!.ShowWarningText(Loc.Get("_noInternetInfo"));
        else if (result != MetaSelectResult.Success) Refresh();
    }

    /// <summary>The rows follow the background that the menu shows, not the one that was asked for.</summary>
    void OnActiveMetaChanged(string _)
    {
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
            if (m_entries[i].Selected == (i == index)) continue;
            m_entries[i] = m_entries[i].WithSelected(i == index);
            RebindRealizedRow(i);
        }
    }

    void OnLocaleChanged(Locale _)
    {
        if (IsAutoClaiming) return;
        foreach (int index in m_realizedRows.Keys) RebindRealizedRow(index);
    }
}
