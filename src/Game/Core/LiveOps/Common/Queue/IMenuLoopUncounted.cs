namespace Core.LiveOps;

/// <summary>Marks a flow that the cap of the menu loop never counts or drops.</summary>
public interface IMenuLoopUncounted;
