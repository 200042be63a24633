namespace Core.LiveOps.RoadRunner;

/// <summary>
/// What the views of the ladder still have to animate. Each view clears its own entry afterwards; nothing here is saved.
/// </summary>
public sealed class RoadRunnerUnseen
{
    /// <summary>The screen opens at the lamp and travels down.</summary>
    public bool IntroScroll { get; set; }

    /// <summary>The screen fills the segment of the last win.</summary>
    public bool Win { get; set; }

    /// <summary>The screen opens at this step and travels up.</summary>
    public int? StepFrom { get; set; }

    /// <summary>The success popup's panel fills this step to its top.</summary>
    public int? CompletedStep { get; set; }

    /// <summary>The ring of the menu button climbs from here.</summary>
    public RoadRunnerProgress? CollectFrom { get; set; }
}
