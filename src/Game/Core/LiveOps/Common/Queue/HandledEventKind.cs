namespace Core.LiveOps;

/// <summary>The moments at which a <see cref="MenuFlow"/> can be offered.</summary>
public enum HandledEventKind
{
    PreLevelPopupExitButtonClicked = 1,
    GameInitialized = 6,

    /// <summary>
    /// The menu loop. Of the flows that <see cref="ReturnFromLevelBypass"/> doesn't offer, only a limited number is shown per
    /// return.
    /// </summary>
    ReturnFromLevel = 7,

    ReturnFromShop = 8,
    ReturnFromLevelCleanup = 9,
    ReturnFromLevelBypass = 10,
}
