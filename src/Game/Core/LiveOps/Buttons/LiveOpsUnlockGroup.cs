namespace Core.LiveOps;

/// <summary>One event and one offer at a time show when they open.</summary>
public enum LiveOpsUnlockGroup
{
    Event = 0,
    Offer = 1,
}
