namespace Server;

/// <summary>What accepting a sign-in would do.</summary>
/// <param name="TargetPlayerId">The existing account of the provider's user, if any.</param>
public sealed record SignInOffer(SocialSignInOutcome Kind, string Provider, string Uid, string? TargetPlayerId);
