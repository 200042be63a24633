using Core.Boosters;
using Core.Economy;
using Engine.Languages;
using Engine.UI;

namespace Core.UI;

/// <summary>A popup about one booster: its name, its icon, and a background that is as long as its buttons need.</summary>
public abstract class BoosterPopup : Popup
{
    [Authored] List<Text> m_headerText = [];
    [Authored] Image? m_boosterIcon;
    [Authored] Rect? m_background;

    protected Booster? Booster { get; private set; }

    protected override void OnOpen()
    {
        Localization.SelectedLocaleChanged += RefreshDisplay;
        RefreshDisplay();
    }

    protected override void OnClosed() => Localization.SelectedLocaleChanged -= RefreshDisplay;

    protected void Present(Booster? booster)
    {
        Booster = booster;
        if (IsActiveAndEnabled) RefreshDisplay();
    }

    /// <summary>Fills in everything except the name and the icon.</summary>
    protected abstract void RefreshDetails(Booster booster);

    protected void SetBackgroundBottom(float inset)
    {
        if (m_background != null) m_background.OffsetMin = m_background.OffsetMin with { Y = inset };
    }

    void RefreshDisplay(Locale? locale = null)
    {
        if (Booster == null) return;
        foreach (var label in m_headerText) label.Value = Booster.DisplayName;
        var icon = EconomyService.Instance.GetIcon(Booster.ResourceType);
        if (icon == null) icon = Booster.Icon;
        if (icon != null && m_boosterIcon != null) m_boosterIcon.Sprite = icon;
        RefreshDetails(Booster);
    }
}
