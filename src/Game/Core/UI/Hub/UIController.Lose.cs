/*
 * Opens and closes the slots for failing, quitting and running out of moves, lives or boosters,
 * each method passing its flag to one slot. Opening the fail or the add-moves screen first hides
 * the quit popup, so that it isn't left open beside them.
 */
using Core.Boosters;
using Core.UI;
using Foundation.Audio;

namespace Core;

/// <summary>The screens of a level that goes badly, and of lives and boosters that ran out.</summary>
public sealed partial class UIController
{
    [Authored] SfxAsset? m_failSfx;

    public ScreenSlot LevelFailUI { get; } = new("features/level-fail/LevelFail");

    public ScreenSlot QuitPopup { get; } = new("features/level-fail/Quit");

    public ScreenSlot AddMovesUI { get; } = new("features/add-moves/AddMoves");

    public ScreenSlot AddLivesUI { get; } = new("features/lives/AddLives");

    public ScreenSlot PurchaseBoosterUI { get; } = new("features/booster-popups/PurchaseBooster");

    public void ShowFailPopup(bool show)
    {
        if (show) QuitPopup.Hide();
        LevelFailUI.Show(show);
        // The sound belongs to opening only; without an authored clip the screen opens silently.
        if (show && m_failSfx != null) SfxPlayer.Instance.PlaySfx(m_failSfx, 1);
    }

    public void ShowQuitPopup(bool show) => QuitPopup.Show(show);

    public void ShowAddMoves(bool show)
    {
        if (show) QuitPopup.Hide();
        AddMovesUI.Show(show);
    }

    public void ShowAddLives(bool show, bool fromLivesBadge = false) => AddLivesUI.Show(show);

    public void ShowPurchaseBooster(bool show, Booster? booster, string? source) => PurchaseBoosterUI.Show(show);

    /// <summary>
    /// Closes the two end-of-level screens and leaves the other slots as they are.
    /// </summary>
    public void HidePanels()
    {
        LevelSuccessUI.Hide();
        LevelFailUI.Hide();
    }
}
