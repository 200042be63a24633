using Core.Shop.Data;
using Engine.Drawing;

namespace Core.Economy;

/// <summary>A resource that is counted: where its balance is kept, and how it is shown.</summary>
public sealed class CurrencyEntry
{
    [Authored] public GameResourceType Type { get; set; }

    [Authored] public string DisplayName { get; set; } = "";

    [Authored] public IntVariable? Balance { get; set; }

    /// <summary>The setting in which older versions kept the balance, if they did.</summary>
    [Authored] public string LegacyConfigKey { get; set; } = "";

    [Authored] public Sprite? Icon { get; set; }

    [Authored] public Sprite? SmallIcon { get; set; }

    [Authored] public Sprite? OutlinedIcon { get; set; }

    /// <summary>The normal icon stands in for a missing one.</summary>
    public Sprite? GetIcon(IconVariant variant)
    {
        var icon = variant switch
        {
            IconVariant.Outlined => OutlinedIcon,
            IconVariant.Small => SmallIcon,
            _ => Icon,
        };
        return icon != null ? icon : Icon;
    }
}
