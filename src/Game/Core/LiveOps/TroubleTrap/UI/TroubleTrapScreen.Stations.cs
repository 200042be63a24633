using Core.LiveOps.Traps;
using Core.Texts;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The stations, who stands on them, and what they say when tapped.</summary>
public sealed partial class TroubleTrapScreen
{
    const string StepTooltipKey = "trouble_trap.tooltip_steps", RewardTooltipKey = "trouble_trap.tooltip_reward";
    const string PlayersLeftTooltipKey = "trouble_trap.tooltip_players_left";

    readonly List<TroubleTrapAvatarView> m_views = [];

    /// <summary>The start, the stones in their order, and the island.</summary>
    [Authored] List<TroubleTrapStation> Stations { get; set; } = [];

    [Authored] SceneObject m_avatarTemplate = null!, m_avatarParent = null!;
    [Authored] Tooltip m_tooltip = null!;

    int IslandStation => Stations.Count - 1;

    public override void OnCreate()
    {
        foreach (var (index, station) in Stations.Index())
        {
            station.SetNumber(index);
            TroubleTrapClickSurface.Ensure(station.TooltipHitArea);
            station.TooltipHitArea.Clicked.Add(() => OnStationTapped(index));
        }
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
}
