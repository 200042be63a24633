using Core.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>The race has a page in the play popup while a session runs or can be started.</summary>
public sealed class PowerPlayPlayPopupPage : PlayPopupPage
{
    public static bool ShouldShow => Race.IsUnlocked && (Race.IsSessionLive || Race.CanStartSession);

    public override bool ShouldBuild => ShouldShow && LiveOpsAssetService.IsReady(PowerPlayEventController.Key);

    static PowerPlayEventController Race => PowerPlayEventController.Instance;

    public override void Refresh(SceneObject page) => page.Get<PowerPlayPlayPopupCards>()!.Refresh();
}
