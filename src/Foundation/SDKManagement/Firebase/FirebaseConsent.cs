namespace Foundation;

/// <summary>The player's consent. Analytics itself is always allowed; null leaves a setting unchanged.</summary>
public readonly record struct FirebaseConsent(bool AdStorage, bool? AdUserData, bool? AdPersonalization);
