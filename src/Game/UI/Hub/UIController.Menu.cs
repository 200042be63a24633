using Core.Texts;
using Core.UI;

namespace Core;

/// <summary>The screens that the menu and the HUD's settings button open.</summary>
public sealed partial class UIController
{
    readonly ScreenSlot m_tutorialTint = new("features/menu/TutorialTint", ScreenLayer.Overlays);

    public ScreenSlot SettingsUI { get; } = new("features/settings/Settings");

    public ScreenSlot GameplaySettingsUI { get; } = new("features/settings/GameplaySettings");

    public ScreenSlot TermsPrivacyUI { get; } = new("features/settings/TermsPrivacy") { ClosesWithAll = false };

    public ScreenSlot SupportTicketUI { get; } = new("features/support/SupportTicket");

    public ScreenSlot ProfileUI { get; } = new("features/profile/Profile");

    public ScreenSlot EditProfileUI { get; } = new("features/profile/EditProfile");

    public ScreenSlot NameChangeUI { get; } = new("features/profile/ChangeName");

    public ScreenSlot LeaderboardUI { get; } = new("features/leaderboard/Leaderboard", ScreenLayer.Pages);

    /// <summary>Dims the menu around one of its buttons.</summary>
    public TutorialTintCanvas? TutorialTint => m_tutorialTint.Get<TutorialTintCanvas>();

    public bool IsTutorialTintShown => m_tutorialTint.IsShown && TutorialTint!.IsShowing;

    public void ShowLeaderboardUI(bool show)
    {
        if (!show || LeaderboardFeature.IsAvailable) LeaderboardUI.Show(show);
    }

    /// <summary>Floats a short message over everything.</summary>
    public void ShowWarningText(string text, float extraHoldSeconds = 0)
    {
        if (WarningTextPlayer is var player && player != null) player.ShowWarning(text, extraHoldSeconds);
    }

    /// <summary>The answer to a tap on something that is locked.</summary>
    public void TellUnlockLevel(int level) => ShowWarningText(Loc.Get("unlocks_at", ("number", level)));
}
