namespace Core.LiveOps.Journey;

/// <summary>Base of the journey's two components in the menu: they follow the service while they are enabled.</summary>
public abstract class JourneyEntry : Component, IEventCollectButton
{
    protected static int ClaimableCount => JourneyService.IsAvailable ? JourneyService.Instance.ClaimableCount : 0;

    public override void OnEnable()
    {
        JourneyService.Instance.Changed += Refresh;
        EventCollectButtons.Register(this);
        Refresh();
    }

    public override void OnDisable()
    {
        JourneyService.Instance.Changed -= Refresh;
        EventCollectButtons.Unregister(this);
    }

    /// <summary>The screen is about to open by itself.</summary>
    public bool WillBlockInput() => ClaimableCount > 0;

    public Promise PlayLevelWinCollectAsync() => Promise.Resolved();

    public abstract void Refresh();
}
