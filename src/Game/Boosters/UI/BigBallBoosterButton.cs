namespace Core.Boosters;

/// <summary>The button of the Big Ball.</summary>
public sealed class BigBallBoosterButton : GrowingBoosterButton;
