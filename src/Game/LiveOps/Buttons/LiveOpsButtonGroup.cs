namespace Core.LiveOps;

/// <summary>The sections of a menu column, from the top.</summary>
public enum LiveOpsButtonGroup
{
    PinnedOffer = 0,
    TimedOffer = 1,
    PinnedBottomOffer = 2,
    IndividualEvent = 3,
    MultiplayerEvent = 4,
}
