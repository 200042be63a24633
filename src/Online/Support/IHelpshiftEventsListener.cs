namespace DorvoBrumo.Support;

/// <summary>Receives the support SDK's callbacks, on any thread.</summary>
public interface IHelpshiftEventsListener
{
    void HandleHelpshiftEvent(string eventName, IReadOnlyDictionary<string, object?>? eventData);

    /// <param name="reason">Such as "INVALID_AUTH_TOKEN".</param>
    void AuthenticationFailedForUser(string reason);
}
