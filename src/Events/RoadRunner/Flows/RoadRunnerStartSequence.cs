namespace Core.LiveOps.RoadRunner;

/// <summary>Shows the player a new run once, from the lamp down to the door.</summary>
public sealed class RoadRunnerStartSequence : AutoShowSequence<RoadRunnerEventController>
{
    protected override FeatureScreen Screen => Hub.RoadRunnerUI;

    protected override bool IsDue() => Feature.AutoShowStartPopup && Feature.NeedsStartIntro;

    protected override bool OnOpening()
    {
        Feature.BeginStartIntro();
        return true;
    }
}
