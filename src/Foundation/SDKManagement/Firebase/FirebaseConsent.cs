namespace Foundation;

/// <summary>What the player allows. Analytics itself always is; null leaves a setting as it was.</summary>
public readonly record struct FirebaseConsent(bool AdStorage, bool? AdUserData, bool? AdPersonalization);
