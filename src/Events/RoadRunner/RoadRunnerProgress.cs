namespace Core.LiveOps.RoadRunner;

/// <summary>A place on the ladder: the step that is being climbed, and the wins in a row on it.</summary>
public readonly record struct RoadRunnerProgress(int Step, int Wins);
