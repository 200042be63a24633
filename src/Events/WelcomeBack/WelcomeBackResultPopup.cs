namespace Core.LiveOps.WelcomeBack;

/// <summary>The comeback gift.</summary>
public sealed class WelcomeBackResultPopup : RewardResultsPopup;
