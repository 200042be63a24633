namespace Core.Gameplay;

/// <summary>The click by which the player chose a way to pay for going on.</summary>
readonly record struct PlayOnClickRef(string? EventId, int SurfaceSeq, bool Valid);
