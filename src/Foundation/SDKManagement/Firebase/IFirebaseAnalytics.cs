namespace Foundation;

public interface IFirebaseAnalytics
{
    void SetCollectionEnabled(bool isEnabled);

    void SetSessionTimeout(TimeSpan timeout);

    void SetUserId(string userId);

    void SetConsent(FirebaseConsent consent);

    /// <summary>The parameters are read before the call returns.</summary>
    void LogEvent(string name, IReadOnlyList<KeyValuePair<string, string>> parameters);
}
