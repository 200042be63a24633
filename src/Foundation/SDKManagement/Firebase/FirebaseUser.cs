namespace Foundation;

/// <param name="CreationTimestamp">UTC, in Unix milliseconds.</param>
public sealed record FirebaseUser(string UserId, long CreationTimestamp);
