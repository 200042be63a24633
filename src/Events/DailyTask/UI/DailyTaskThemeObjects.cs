namespace Core.LiveOps.DailyTask;

/// <summary>Shows the objects of the week's theme, or those of the first theme if it has none.</summary>
public sealed class DailyTaskThemeObjects : DailyTaskThemed
{
    [Authored] Dictionary<DailyTaskTheme, SceneObject> m_themeObjects = [];

    protected override void Apply(DailyTaskTheme theme)
    {
        if (!m_themeObjects.ContainsKey(theme)) theme = DailyTaskTheme.Week1;
        foreach (var (key, root) in m_themeObjects) root.SetActive(key == theme);
    }
}
