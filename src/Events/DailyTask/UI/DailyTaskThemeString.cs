using Engine.UI;

namespace Core.LiveOps.DailyTask;

/// <summary>Sets the text on the same object to the week's themed wording, if the theme has one.</summary>
public sealed class DailyTaskThemeString : DailyTaskThemed
{
    [Authored] Dictionary<DailyTaskTheme, string> m_themeStrings = [];

    string? m_authoredKey;

    protected override void Apply(DailyTaskTheme theme)
    {
        var text = Get<LocalizedText>()!;
        m_authoredKey ??= text.Key;
        text.Key = m_themeStrings.GetValueOrDefault(theme, m_authoredKey);
    }
}
