namespace Core.Analytics.Popups;

/// <summary>One showing of a popup, from its opening to its close.</summary>
public sealed class PopupContext(string? name, string? openMethod, string? gameGuid, PopupCustomParams? custom)
{
    public string? Name { get; } = name;

    /// <summary>Correlates the analytics events of this showing.</summary>
    public string Id { get; } = Guid.NewGuid().ToString();

    public string? OpenMethod { get; } = openMethod;

    /// <summary>The attempt at a level that it belongs to.</summary>
    public string? GameGuid { get; } = gameGuid;

    public PopupCustomParams? Custom { get; } = custom;
}

/// <inheritdoc/>
public sealed class PopupCustomParams : EventParameterBag<PopupCustomParams>;
