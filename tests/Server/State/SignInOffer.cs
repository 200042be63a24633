namespace Server;

/// <summary>What accepting a sign-in would do.</summary>
/// <param name="TargetPlayerId">The account that the provider's user has already, if any.</param>
public sealed record SignInOffer(SocialSignInOutcome Kind, string Provider, string Uid, string? TargetPlayerId);
