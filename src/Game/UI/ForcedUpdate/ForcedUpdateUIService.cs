using Core.Gameplay;
using Core.LiveOps;
using DorvoBrumo.Backend.Version;
using Engine.Content;

namespace Core.UI;

/// <summary>Blocks the game permanently with a popup when this build must be updated.</summary>
public sealed class ForcedUpdateUIService : Service<ForcedUpdateUIService>
{
    /// <summary>Has a canvas of its own over everything, since the main scene may never be loaded.</summary>
    [Authored] TemplateReference m_popupPrefab = null!;

    public bool IsShowing { get; private set; }

    public override void OnLateCreate() => ForcedUpdateService.Instance.UpdateRequired += Show;

    void Show()
    {
        if (IsShowing) return;
        IsShowing = true;

        // Nothing that is won from now on could be kept. A win that is being celebrated has been paid already.
        var level = LevelController.Instance;
        if (level != null && !level.IsCelebrating) level.AbandonForReset();

        // These holds are never released.
        if (UIInputBlocker.HasInstance) UIInputBlocker.Instance.Block();
        MainSequenceService.Instance.BlockExecution();

        var template = Assets.Load<SceneObject>(m_popupPrefab.Key);
        var popup = template.Clone();
        popup.Name = template.Name;
        Scenes.KeepAcrossLoads(popup);
        var reason = ForcedUpdateService.Instance.Reason;
        popup.GetBelow<ForcedUpdatePopup>()!.Show(reason);
        Log.Message($"[ForcedUpdate] Popup shown ({reason}).");
    }
}
