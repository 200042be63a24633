namespace Core.LiveOps;

/// <summary>
/// Marks a flow that comes on top of the few that open on a visit to the menu, and never waits for the next: it hands over what was won
/// or bought, shows what the last levels have brought in an event, or introduces one.
/// </summary>
public interface IMenuLoopUncounted;

/// <summary>Marks a flow that opens an offer: the last place of a visit to the menu is only the first offer's.</summary>
public interface IMenuLoopOffer;
