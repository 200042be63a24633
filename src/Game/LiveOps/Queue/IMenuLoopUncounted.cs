namespace Core.LiveOps;

/// <summary>
/// Marks a flow that hands over what was won or bought. It comes on top of the few that open on a visit to the menu, and never waits
/// for the next.
/// </summary>
public interface IMenuLoopUncounted;

/// <summary>Marks a flow that opens an offer: the last place of a visit to the menu is only the first offer's.</summary>
public interface IMenuLoopOffer;
