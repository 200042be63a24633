using Engine.UI;

namespace Core.LiveOps.DailyTask;

/// <summary>Gives the text beside it the words of the week's theme, if that has its own.</summary>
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
