using Core.Analytics;
using Core.LiveOps.Traps;

namespace Core.LiveOps.TowerTrap;

/// <summary>The climbers gather; they are those who will stand at the tower's foot.</summary>
public sealed class TowerTrapStartAnimationPopup : TrapStartAnimationPopup<TowerTrapEventController>
{
    protected override IEnumerable<(int Icon, int Frame)> Faces() =>
        Feature.GetStationCrowd(0).Select(static entry => (entry.IconIndex, entry.FrameIndex));

    protected override void Continue() => Hub.ShowTowerTrapUI(TowerTrapScreen.OpenMode.Manual, OpenCause.Auto);
}
