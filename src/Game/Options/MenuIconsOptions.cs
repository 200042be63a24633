using static Core.UI.MenuIconSlider;

namespace Core.Options;

/// <summary>How many buttons each side of the menu shows before it begins to scroll.</summary>
sealed class MenuIconsOptions : DebugOptions
{
    const string MenuIcons = "Menu Icon Slider";
    const int MenuIconLimitMin = 1, MenuIconLimitMax = 12, MenuIconLimitWithoutColumn = 6;

    [Option(MenuIcons, "Columns")]
    public string Menu_Icon_Slider_Columns => $"left: {DescribeColumn(Side.Left)} | right: {DescribeColumn(Side.Right)}";

    [Option(MenuIcons)]
    static IEnumerable<OptionRow> IconLimitRows()
    {
        foreach (var side in Enum.GetValues<Side>())
        {
            string name = $"Menu_Icon_Slider_{side}_Limit", label = $"{side} Icon Limit";
            var row = OptionRow.Value(name, label, () => IconLimit(side), limit => SetDebugLimit(side, limit));
            yield return row with { Sort = -1, Min = MenuIconLimitMin, Max = MenuIconLimitMax };
        }
    }

    static int IconLimit(Side side) =>
        GetDebugLimit(side) ?? (Find(side) is var column && column != null ? column.MaxPlainIcons : MenuIconLimitWithoutColumn);

    static string DescribeColumn(Side side) => Find(side) is var column && column != null
        ? $"{column.CountVisibleIcons()} icons, {(column.IsSliderMode ? "slider" : "plain")}"
        : NotAvailable;
}
