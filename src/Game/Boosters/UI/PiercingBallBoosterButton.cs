namespace Core.Boosters;

/// <summary>The button of the Rocket.</summary>
public sealed class PiercingBallBoosterButton : GrowingBoosterButton;
