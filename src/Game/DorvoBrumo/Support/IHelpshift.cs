namespace DorvoBrumo.Support;

/// <summary>The support SDK, as far as the game uses it.</summary>
public interface IHelpshift
{
    string Version { get; }

    void Install(string platformId, string domainName, IReadOnlyDictionary<string, object> config);

    void SetEventsListener(IHelpshiftEventsListener listener);

    /// <summary>Whether the SDK has accepted the user.</summary>
    bool Login(IReadOnlyDictionary<string, string> user);

    /// <summary>The count comes later, as an event.</summary>
    void RequestUnreadMessageCount(bool fetchFromServer);

    void ShowConversation(IReadOnlyDictionary<string, object>? config);

    void ShowFAQs(IReadOnlyDictionary<string, object>? config);

    void RegisterPushToken(string token);
}
