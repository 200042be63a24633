namespace Core.Analytics.Popups;

/// <inheritdoc/>
public sealed class PopupCustomParams : EventParameterBag<PopupCustomParams>;
