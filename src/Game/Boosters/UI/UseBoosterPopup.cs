/*
 * Shows a booster's name and stock and, on confirmation, closes itself and starts the booster's
 * sequence through the manager. SetBooster prewarms the booster before presenting it, and
 * RefreshDetails fills in the texts.
 */
using Core.Boosters;
using Core.Texts;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>Asks before a booster is used that plays a sequence of its own.</summary>
public sealed class UseBoosterPopup : BoosterPopup
{
    const string BodyKey = "booster.use_confirm";

    [Authored] Text m_countText = null!, m_bodyText = null!;
    [Authored] float m_backgroundBottom = 365;
    [Authored] Button m_useButton = null!, m_exitButton = null!;

    public override void OnCreate()
    {
        m_useButton.Clicked.Add(OnUseClicked);
        m_exitButton.Clicked.Add(Close);
    }

    public void SetBooster(Booster? booster)
    {
        if (booster != null) booster.Prewarm();
        Present(booster);
    }

    protected override void RefreshDetails(Booster booster)
    {
        m_bodyText.Value = Loc.Get(BodyKey, ("booster", booster.DisplayName));
        m_countText.Value = $"x{BoosterManager.OwnedCount(booster)}";
        SetBackgroundBottom(m_backgroundBottom);
        var manager = BoosterManager.Instance;
        // The button needs a manager that can arm and has no sequence running, so a second one
        // can't be started from here.
        m_useButton.Interactable = manager != null && manager.CanArm && !manager.SequenceRunning;
    }

    void OnUseClicked()
    {
        Close();
        // Started without waiting, so the click handler returns at once.
        if (Booster != null && BoosterManager.Instance != null) BoosterManager.Instance.ActivateSequenceAsync(Booster).Forget();
    }
}
