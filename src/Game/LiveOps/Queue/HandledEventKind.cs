namespace Core.LiveOps;

/// <summary>The moments at which a <see cref="MenuFlow"/> can be offered.</summary>
public enum HandledEventKind
{
    PreLevelPopupExitButtonClicked = 1,
    GameInitialized = 6,

    /// <summary>Every other return, after the session's first; the rest are <see cref="ReturnFromLevelBypass"/>.</summary>
    ReturnFromLevel = 7,

    ReturnFromShop = 8,
    ReturnFromLevelCleanup = 9,
    ReturnFromLevelBypass = 10,
}
