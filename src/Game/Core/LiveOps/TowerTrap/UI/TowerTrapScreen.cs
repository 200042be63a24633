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
    [Authored] int m_noRefillStations = 2;

    TrapEntry?[][] m_spots = [];
    bool m_isHopping, m_fallShown;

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
        base.OnOpen();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        ClearRacers();
    }

    protected override void Refresh()
    {
        if (m_isHopping || m_fallShown) return;
        int station = Feature.ShownProgress;
        m_tower.Build(Feature.RequiredWins, station);
        m_tower.SetDragEnabled(true);
        m_spots = Feature.GetStationSpots(m_tower.GetStation(0).SpotCount - 1, m_noRefillStations);
        PlaceRacers(station);
        SetCounts(station, Feature.GetRemainingPlayers(station));
        m_headerText.Value = Loc.Get(HeaderKey(), ("n", Feature.RequiredWins));
        m_grandPrizeAmountText.Value = TrapTexts.FormatPot(Feature.GrandPrizePot);
        if (Feature.HasOwedHops || (Feature.EndsInFall && !Feature.FallShown)) StartRoutine(HopsRoutine(station));
    }

    static string HeaderKey() => Feature.Outcome switch
    {
        TowerTrapRunOutcome.Lost => TrapTexts.FailedKey,
        TowerTrapRunOutcome.TimedOut => TrapTexts.TimesUpKey,
        _ => Feature.Progress > 0 ? TrapTexts.CongratulationsKey : TrapTexts.InfoKey,
    };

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
        return [.. m_spots[station].Select((entry, spot) => entry is { } one ? Spawn(one, station, spot, isBehind: false) : null)];
    }

    TowerTrapAvatarView Spawn(TrapEntry entry, int station, int spot, bool isBehind)
    {
        var (ledge, view) = (m_tower.GetStation(station), m_avatarTemplate.Clone(m_avatarParent).Get<TowerTrapAvatarView>()!);
        view.Owner.Name = entry.IsPlayer ? "Racer_Self" : $"Racer_{spot}";
        view.Show(entry, ledge.Spot(spot));
        view.Order = 2 * (entry.IsPlayer ? ledge.SpotCount : ledge.DepthRank(spot)) + (isBehind ? 0 : 1);
        m_racers.Add(view);
        TrapAvatarView.SortByOrder(m_racers);
        return view;
    }

    void ClearRacers()
    {
        foreach (var racer in m_racers) racer.Discard();
        m_racers.Clear();
    }
}
