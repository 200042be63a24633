namespace Foundation.UIStates;

/// <summary>Something that begins right before a screen is shown. Nobody waits for it.</summary>
public delegate Promise BeforeShowDelegate();
