using Core.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>Brings the tower's page into the play popup.</summary>
public sealed class TowerTrapPlayPage : PlayPopupPage
{
    public override bool ShouldBuild =>
        TowerTrapPlayPopupPage.ShouldShow && LiveOpsAssetService.IsReady(TowerTrapEventController.Key);

    public override void Refresh(SceneObject page) => page.Get<TowerTrapPlayPopupPage>()!.Refresh();
}
