namespace Core.LiveOps;

/// <summary>Base of an event's card in the warning. A card fills itself when it is switched on.</summary>
public class EventWarningInfo : Component
{
    /// <summary>The string key of the headline, used when this card is the only one.</summary>
    [Authored] public string LocalizationKey { get; set; } = "";
}
