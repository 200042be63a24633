using System.Globalization;
using DorvoBrumo.Support;
using Engine.UI;

namespace Core.UI;

/// <summary>Who the player is, and what they have achieved.</summary>
public sealed class ProfilePopup : ProfileViewPopup
{
    /// <summary>On the player's picture.</summary>
    [Authored] Text m_levelTextFront = null!;

    /// <summary>Among the statistics.</summary>
    [Authored] Text m_levelTextBack = null!;

    [Authored] Text m_firstTryWinText = null!;
    [Authored] Text m_longestStreakText = null!;
    [Authored] Text m_dartNightWinText = null!;
    [Authored] IntVariable m_firstTryWin = null!;
    [Authored] IntVariable m_longestStreak = null!;
    [Authored] IntVariable m_dartNightWins = null!;
    [Authored] PublicAddresses m_addresses = null!;

    protected override void OnOpen()
    {
        base.OnOpen();
        Show(m_levelTextFront, PlayerLevel.Value);
        Show(m_levelTextBack, PlayerLevel.Value);
        Show(m_firstTryWinText, m_firstTryWin.Value);
        Show(m_longestStreakText, m_longestStreak.Value);
        Show(m_dartNightWinText, m_dartNightWins.Value);
    }

    [Callable]
    void EditProfile() => UIController.Instance!.EditProfileUI.Show();

    [Callable]
    void OnTermsOfServiceButtonClicked() => OutsideLink.OpenPage(m_addresses.TermsOfService);

    static void Show(Text label, int number) => label.Value = number.ToString(CultureInfo.InvariantCulture);
}
