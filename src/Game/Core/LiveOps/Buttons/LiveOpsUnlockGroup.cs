namespace Core.LiveOps;

/// <summary>Groups for teasers: only one event and one offer at a time show their unlock level.</summary>
public enum LiveOpsUnlockGroup
{
    Event = 0,
    Offer = 1,
}
