namespace Core.Gameplay;

/// <summary>The click by which the player chose a way to pay to continue.</summary>
readonly record struct PlayOnClickRef(string? EventId, int SurfaceSeq, bool Valid);
