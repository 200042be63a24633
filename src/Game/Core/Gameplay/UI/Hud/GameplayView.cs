/*
 * Swaps each live booster button for a locked one by comparing the current level with the
 * booster's unlock level. OnCreate wires taps on the locked buttons to a warning text that names
 * the level, and Refresh sets which button of each pair is visible. Refresh runs on every enable
 * but doesn't listen for level changes, so a change while the view stays enabled needs a call from
 * outside.
 */
using Core.Boosters;
using Core.Texts;
using Engine.UI.Widgets;

namespace Core.Gameplay.UI;

/// <summary>Shows each booster's button from its unlock level on, and before that a locked one that names the level.</summary>
public sealed class GameplayView : Component
{
    /// <summary>
    /// The unlock level of an unassigned booster. Any ordinary level is below it, so the button
    /// stays locked.
    /// </summary>
    const int Never = int.MaxValue;

    [Authored] IntVariable m_currentLevelVariable = null!;
    [Authored] Booster? m_infiniteBallsBooster;
    [Authored] Booster? m_bigBallBooster;
    [Authored] Booster? m_fairyDustBooster;
    [Authored] Booster? m_piercingBooster;
    [Authored] SceneObject? m_infiniteBallsButton;
    [Authored] SceneObject? m_bigBallButton;
    [Authored] SceneObject? m_fairyDustButton;
    [Authored] SceneObject? m_piercingBallButton;
    [Authored] Button? m_disabledInfiniteBallsButton;
    [Authored] Button? m_disabledBigBallButton;
    [Authored] Button? m_disabledFairyDustButton;
    [Authored] Button? m_disabledPiercingBallButton;

    public int InfiniteBallsUnlockLevel => m_infiniteBallsBooster != null ? m_infiniteBallsBooster.UnlockLevel : Never;

    public int BigBallUnlockLevel => m_bigBallBooster != null ? m_bigBallBooster.UnlockLevel : Never;

    public int FairyDustUnlockLevel => m_fairyDustBooster != null ? m_fairyDustBooster.UnlockLevel : Never;

    public override void OnCreate()
    {
        OnTap(m_disabledInfiniteBallsButton, ShowInfiniteBallUnlockText);
        OnTap(m_disabledBigBallButton, ShowBigBallUnlockText);
        OnTap(m_disabledFairyDustButton, ShowFairyDustUnlockText);
        OnTap(m_disabledPiercingBallButton, ShowPiercingBallUnlockText);
    }

    public override void OnEnable() => Refresh();

    public void Refresh()
    {
        int level = m_currentLevelVariable.Value;
        Show(m_infiniteBallsButton, m_disabledInfiniteBallsButton, level < InfiniteBallsUnlockLevel);
        Show(m_bigBallButton, m_disabledBigBallButton, level < BigBallUnlockLevel);
        Show(m_fairyDustButton, m_disabledFairyDustButton, level < FairyDustUnlockLevel);
        // The booster itself judges the level here. With none assigned the result is false, and
        // the live button is shown.
        Show(m_piercingBallButton, m_disabledPiercingBallButton, m_piercingBooster != null && m_piercingBooster.IsLockedAt(level));
        // Must follow the Show calls: a missing booster counts as Never, so Show has just turned
        // the locked button on. This hides it again, leaving neither fairy dust button visible.
        if (m_fairyDustBooster == null && m_disabledFairyDustButton != null) m_disabledFairyDustButton.Owner.SetActive(false);
    }

    public void ShowInfiniteBallUnlockText() => ShowUnlockText(InfiniteBallsUnlockLevel);

    public void ShowBigBallUnlockText() => ShowUnlockText(BigBallUnlockLevel);

    public void ShowFairyDustUnlockText() => ShowUnlockText(FairyDustUnlockLevel);

    public void ShowPiercingBallUnlockText() => ShowUnlockText(m_piercingBooster != null ? m_piercingBooster.UnlockLevel : 0);

    static void OnTap(Button? button, Action handler)
    {
        if (button != null) button.Clicked.Add(handler);
    }

    /// <summary>
    /// Leaves one button of the pair active when both are assigned; either may be missing.
    /// </summary>
    static void Show(SceneObject? live, Button? locked, bool isLocked)
    {
        live.SetActiveIfPresent(!isLocked);
        if (locked != null) locked.Owner.SetActive(isLocked);
    }

    static void ShowUnlockText(int level)
    {
        if (UIController.Instance != null) UIController.Instance.ShowWarningText(Loc.Get("unlocks_at", ("number", level)));
    }
}
