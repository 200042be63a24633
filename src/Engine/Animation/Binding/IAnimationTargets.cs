namespace Engine.Animation;

/// <summary>Resolves the targets that a clip's tracks name.</summary>
interface IAnimationTargets
{
    /// <summary>
    /// The object whose member a track names; null, with a description of what was looked for, if there is none.
    /// </summary>
    object? Find(Track track, out string mistake);
}
