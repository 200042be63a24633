namespace Engine.Animation;

/// <summary>Where clips find what they move.</summary>
interface IAnimationTargets
{
    /// <summary>The object whose member a track names. If there is none, says what was looked for.</summary>
    object? Find(Track track, out string mistake);
}
