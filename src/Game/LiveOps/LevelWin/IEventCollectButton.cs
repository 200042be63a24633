namespace Core.LiveOps;

/// <summary>A menu button that shows what a won level brought its event.</summary>
public interface IEventCollectButton
{
    bool WillBlockInput();

    /// <summary>Completes at once if there is nothing to show.</summary>
    Promise PlayLevelWinCollectAsync();
}
