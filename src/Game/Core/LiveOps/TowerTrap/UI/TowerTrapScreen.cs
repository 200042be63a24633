using System.Collections;
using Core.LiveOps.Traps;
using Core.Texts;
using Engine.Loop;
using Engine.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>The castle of the present stage, with the crowd on the player's ledge.</summary>
public sealed partial class TowerTrapScreen : LiveOpsPopup<TowerTrapEventController>
{
    readonly List<TowerTrapAvatarView> m_racers = [];

    [Authored] TowerTrapTower m_tower = null!;
    [Authored] Text m_levelText = null!, m_playersText = null!, m_headerText = null!, m_grandPrizeAmountText = null!;
    [Authored] SceneObject m_skipButton = null!, m_avatarTemplate = null!, m_avatarParent = null!;
    [Authored] float m_skipArmDelay = 1;
    [Authored] float m_appearDuration = 0.25f, m_appearStagger = 0.04f;
    [Authored] TowerTrapCrowdSettings m_crowd = new();

    TrapEntry?[][] m_spots = [];
    string? m_builtRunId;
    bool m_isOpening, m_isHopping, m_fallShown;

    public enum OpenMode
    {
        Manual,

        /// <summary>Opened by a flow: a tap anywhere goes on.</summary>
        Sequence,
    }

    public OpenMode Mode { get; set; }

    protected override long ShownRemainingMs => Feature.Outcome == null ? Feature.RemainingMs : 0;

    [Callable]
    public void OnInfoClicked() => Hub.TowerTrapInfoUI.Show();

    [Callable]
    public void OnCloseClicked()
    {
        if (m_isHopping) Feature.MarkShownProgress();
        Feature.NotifyScreenClosed(!m_isHopping);
        StopAllRoutines();
        m_fallShown = true;
        Close();
        if (Feature.EndsInFall) Feature.SettleRun();
    }

    protected override void OnOpen()
    {
        m_isHopping = m_fallShown = false;
        m_skipButton.SetActive(false);
        if (Mode == OpenMode.Sequence) StartRoutine(ArmSkip());
        m_isOpening = true;
        m_tower.SetDragEnabled(true);
        base.OnOpen();
        m_isOpening = false;
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        ClearRacers();
    }

    protected override void Refresh()
    {
        if (m_isHopping || m_fallShown) return;
        ShowRun();
        m_tower.ScrollToStation(Feature.ShownProgress, animate: !m_isOpening);
        if (Feature.HasOwedHops || OwesFall) StartRoutine(HopsRoutine());
        else if (m_isOpening)
        {
            foreach (var (index, racer) in m_racers.Index()) racer.PlayAppear(index * m_appearStagger, m_appearDuration);
        }
    }

    static string HeaderKey() => Feature.Outcome switch
    {
        TowerTrapRunOutcome.Lost => TrapTexts.FailedKey,
        TowerTrapRunOutcome.TimedOut => TrapTexts.TimesUpKey,
        _ => Feature.Progress > 0 ? TrapTexts.CongratulationsKey : TrapTexts.InfoKey,
    };

    /// <summary>Shows the run as far as the player has seen it.</summary>
    void ShowRun()
    {
        if (m_tower.BuiltWins != Feature.RequiredWins || m_builtRunId != Feature.RunId) m_tower.Build(Feature.RequiredWins);
        m_builtRunId = Feature.RunId;
        int station = Feature.ShownProgress;
        m_tower.ShowFrom(station);
        PlaceRacers(station);
        SetCounts(station, Feature.GetRemainingPlayers(station));
        m_headerText.Value = Loc.Get(HeaderKey(), ("n", Feature.RequiredWins));
        m_grandPrizeAmountText.Value = NumberFormat.Grouped(Feature.GrandPrizePot);
    }

    IEnumerator ArmSkip()
    {
        yield return Wait.RealSeconds(m_skipArmDelay);
        m_skipButton.SetActive(true);
    }

    void SetCounts(int station, int players)
    {
        m_levelText.Value = $"{station}/{Feature.RequiredWins}";
        m_playersText.Value = $"{players}/{Feature.LobbySize}";
    }

    /// <returns>The avatar on each spot.</returns>
    TowerTrapAvatarView?[] PlaceRacers(int station)
    {
        ClearRacers();
        m_spots = Feature.GetStationSpots(botSlots: m_tower.SpotCount - 1, m_crowd);
        var ledge = m_tower.GetStation(station);
        return [.. m_spots[station].Select((entry, spot) => entry is { } one ? Spawn(one, ledge, spot, isBehind: false) : null)];
    }

    TowerTrapAvatarView Spawn(TrapEntry entry, TowerTrapStation ledge, int spot, bool isBehind)
    {
        var view = m_avatarTemplate.Clone(m_avatarParent).Get<TowerTrapAvatarView>()!;
        view.Owner.Name = entry.IsPlayer ? "Racer_Self" : $"Racer_{spot}";
        view.Show(entry, ledge.Spot(spot));
        m_racers.Add(view);
        Sort(view, ledge, spot, isBehind);
        return view;
    }

    /// <summary>The player, on spot 0, is drawn in front of everybody.</summary>
    /// <param name="isBehind">Behind whoever else stands on that spot.</param>
    void Sort(TowerTrapAvatarView view, TowerTrapStation ledge, int spot, bool isBehind)
    {
        view.Order = 2 * (spot == 0 ? ledge.SpotCount : ledge.DepthRank(spot)) + (isBehind ? 0 : 1);
        TrapAvatarView.SortByOrder(m_racers);
    }

    void ClearRacers()
    {
        foreach (var racer in m_racers) racer.Discard();
        m_racers.Clear();
    }
}
