namespace Foundation.UIStates;

/// <summary>Work that starts right before a screen is shown. It isn't awaited.</summary>
public delegate Promise BeforeShowDelegate();
