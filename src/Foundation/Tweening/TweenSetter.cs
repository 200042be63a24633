using System.Numerics;

namespace Foundation.Tweening;

/// <summary>
/// Writes the value of a tween to whatever it moves. Make it a static function that finds its target in the context, so that
/// starting a tween allocates nothing.
/// </summary>
/// <param name="previous">The value of the last call; at first the value that the tween started with.</param>
public delegate void TweenSetter(in ContextParams context, in NativeTweenData data, Vector4 previous, Vector4 current);
