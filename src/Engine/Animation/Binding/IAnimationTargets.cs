namespace Engine.Animation;

/// <summary>Where clips find what they move.</summary>
interface IAnimationTargets
{
    /// <summary>
    /// The object whose member a track names; null, with a description of what was looked for, if there is none.
    /// </summary>
    object? Find(Track track, out string mistake);
}
