using Core.Texts;
using Engine.UI;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.UI;

/// <summary>Shows this device's game beside that of another account, and asks whether to switch.</summary>
public sealed class ConfirmSwitchPopup : ConfirmationPopup
{
    [Authored] ProfileSummaryView m_current = null!;
    [Authored] ProfileSummaryView m_other = null!;
    [Authored] Text m_body = null!;

    /// <summary>Without it the sheet's layout closes up.</summary>
    [Authored] SceneObject m_lossWarning = null!;

    /// <summary>The two answers. The green one leads to the higher level.</summary>
    [Authored] SceneObject m_otherIsAhead = null!, m_otherIsBehind = null!;

    [Authored] List<Text> m_keepLabels = [], m_loadLabels = [];

    public static ConfirmSwitchPopup? Instance =>
        UIController.FindSlot(static hub => hub.ConfirmSwitchUI)?.Get<ConfirmSwitchPopup>();

    /// <param name="removesProgress">The device's own game can't be reached again afterwards.</param>
    public Promise<bool> ShowAsync(PlayerAccountSummary? other, bool removesProgress, string provider)
    {
        other ??= new PlayerAccountSummary();
        m_current.SetLocal();
        m_other.SetRemote(other);
        m_body.Value = removesProgress
            ? Loc.Get("account.switch_body_provider", ("provider", provider)) : Loc.Get("account.switch_body");
        m_lossWarning.SetActive(removesProgress);
        ShowAnswers(PlayerLevel.Value, other.Level);
        return AskAnewAsync();
    }

    void ShowAnswers(int level, int otherLevel)
    {
        m_otherIsAhead.SetActive(otherLevel > level);
        m_otherIsBehind.SetActive(otherLevel <= level);

        // With the same number on both, the answers would look alike; then they are named like the cards above them.
        bool isSame = otherLevel == level;
        string keep = isSame ? Loc.Get("account.this_device") : Loc.Get("account.keep_level", ("level", level));
        string load = isSame ? Loc.Get("account.saved_game") : Loc.Get("account.load_level", ("level", otherLevel));
        foreach (var label in m_keepLabels) label.Value = keep;
        foreach (var label in m_loadLabels) label.Value = load;
    }
}
