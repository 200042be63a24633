/*
 * Polls the booster manager on each update and shows the use button only while this screen's
 * booster is the armed one; a click then starts that booster's sequence. The click handler is
 * attached only between enabling and disabling.
 */
using Engine.UI.Widgets;

namespace Core.Boosters;

/// <summary>Shows the button that starts a sequence booster while that booster is armed.</summary>
public sealed class BoosterUseScreen : Component
{
    [Authored] Booster m_booster = null!;
    [Authored] Button m_useButton = null!;

    /// <summary>Null unless the booster is armed.</summary>
    BoosterManager? ArmedManager =>
        BoosterManager.Instance != null && BoosterManager.Instance.Armed == m_booster ? BoosterManager.Instance : null;

    public override void OnEnable()
    {
        m_useButton.Clicked.Add(OnUseClicked);
        Refresh();
    }

    public override void OnUpdate() => Refresh();

    public override void OnDisable() => m_useButton.Clicked.Remove(OnUseClicked);

    void Refresh()
    {
        var manager = ArmedManager;
        m_useButton.Owner.SetActive(manager != null);
        if (manager != null) m_useButton.Interactable = manager.CanArm;
    }

    void OnUseClicked()
    {
        // The armed state is read again here, because it may have changed since the last refresh.
        if (ArmedManager != null) ArmedManager.ActivateSequenceAsync(m_booster).Forget();
    }
}
